#include "plugin/report/self_test/scratch_scene.h"

#include "host/scene/light.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

constexpr std::int32_t kRigSide = 8;

host::BaseObject* AddObject(host::BaseDocument& document, std::int32_t type, const char* name,
                            const host::Vector& position) {
  host::BaseObject* object = document.InsertObject(host::BaseObject::Alloc(type));
  if (object == nullptr) return nullptr;
  object->SetName(name);
  object->SetRelPos(position);
  return object;
}

// A projector's first build settles its aim, and its materials follow in the next pass.
void Evaluate(host::BaseDocument& document) {
  document.ExecutePasses();
  document.ExecutePasses();
}

}  // namespace

host::Owned<host::BaseDocument> MakeReportTestScene() {
  host::Owned<host::BaseDocument> document = host::BaseDocument::Alloc();
  if (!document) return nullptr;
  host::BaseObject* wall = AddObject(*document, host::Ocube, "Wall", {0, 400, 510});
  host::BaseObject* rig = AddObject(*document, kProjectorObject, "Rig", {100, 200, 0});
  host::BaseObject* single = AddObject(*document, kProjectorObject, "Front left", {-750, 300, 0});
  host::BaseObject* moon = AddObject(*document, host::Olight, "Moon", {});
  if (wall == nullptr || rig == nullptr || single == nullptr || moon == nullptr) return nullptr;
  // Without a light of its own, the scene would get the host's, which outshines the pictures.
  moon->SetParameter(host::LIGHT_TYPE, host::LIGHT_TYPE_DISTANT);
  moon->SetParameter(host::LIGHT_BRIGHTNESS, 0.03);
  wall->SetParameter(host::CUBE_SIZE, host::Vector(2400, 800, 20));
  // Camera mapping is kept up only in the active document, so the top view shows only pictures from
  // real lights. The rig goes without: 64 more would make it slow.
  Set(*single->GetDataInstance(), PROJECTOR_KEEPS_LIGHT, true);
  Evaluate(*document);

  // Written into the container, because an edit would be cut back to what the lenses reach.
  host::BaseContainer& data = *rig->GetDataInstance();
  Set(data, STACK_ENABLED, true);
  Set(data, STACK_ROWS, kRigSide);
  Set(data, STACK_COLUMNS, kRigSide);
  rig->SetDirty(host::DIRTYFLAGS_DATA);
  Evaluate(*document);
  return document;
}

}  // namespace kavel
