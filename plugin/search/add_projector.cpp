// Turns a pick of either command into a projector object.
#include <utility>

#include "host/loop/events.h"
#include "plugin/base/undo_step.h"
#include "plugin/projector/projector.h"
#include "plugin/search/search.h"

namespace kavel {
namespace {

void WritePick(host::BaseContainer& data, const ProjectorPick& pick, const std::string& name) {
  Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
  Set(data, PROJECTOR_PLACEMENT_MODE, PlacementMode::kBase);
  Set(data, PROJECTOR_BRAND, pick.brand);
  Set(data, PROJECTOR_MODEL, pick.projector);
  // A lens id or a throw ratio that is not positive means that the pick has none, so the entry
  // stays unset instead of holding a meaningless value.
  if (pick.lens.id > 0) Set(data, PROJECTOR_LENS, pick.lens.id);
  if (pick.lens.throw_ratio > 0) Set(data, PROJECTOR_THROW_RATIO, pick.lens.throw_ratio);
  Set(data, SHOW_FIELDS_MASK, kShowAllFields);
  Set(data, PROJECTOR_AUTO_NAME, name);
}

host::BaseObject* InsertWithUndo(host::BaseDocument& document,
                                 host::Owned<host::BaseObject> object) {
  // The step opens before the insertion and lives until the return, so that the insertion belongs
  // to it. The document takes ownership of the object; the pointer returned is only borrowed.
  UndoStep step(document);
  host::BaseObject* inserted = document.InsertObject(std::move(object));
  step.Inserted(*inserted);
  return inserted;
}

}  // namespace

// Does nothing without a document or if the object cannot be allocated. The object gets its name,
// tag and data before it enters the document, so the document never holds a half-configured
// projector.
void AddProjectorFromCatalog(host::BaseDocument* document, const ProjectorPick& pick,
                             const std::string& name) {
  if (document == nullptr) return;
  host::Owned<host::BaseObject> object = host::BaseObject::Alloc(kProjectorObject);
  if (object == nullptr) return;
  object->SetName(name);
  EnsureProtectionTag(*object);
  WritePick(*object->GetDataInstance(), pick, name);

  host::BaseObject* projector = InsertWithUndo(*document, std::move(object));
  RefreshSlideMaterial(projector);
  document->SetActiveObject(projector);
  document->ExecutePasses();  // the axis can only be held once the projector is built
  HoldAxis(projector, HoldMode::kAxisCentre);
  host::EventAdd();
}

}  // namespace kavel
