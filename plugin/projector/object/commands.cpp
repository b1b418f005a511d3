/*
 * Gives other features a few guarded edits that go straight to a projector's records or container.
 */
#include "plugin/projector/object/commands.h"

#include "host/loop/events.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/hold_modes.h"

namespace kavel {

void HoldAxis(host::BaseObject* object, HoldMode mode) {
  if (ProjectorRecords* records = RecordsOf(object)) {
    SetAxisHoldMode(PlacementOf(*object, *records), mode);
  }
}

std::optional<Point2> ReadLensShift(const host::BaseObject* object) {
  if (object == nullptr || object->GetDataInstance() == nullptr) return std::nullopt;
  return StoredShift(object->Data());
}

bool ResetLensShift(host::BaseObject* object) {
  if (RecordsOf(object) == nullptr) return false;
  StoreShift(*object->GetDataInstance(), {});
  // The container was written directly, so the object has to be told that its data changed.
  object->SetDirty(host::DIRTYFLAGS_DATA);
  return true;
}

void MarkAllGeneratorsDirty(host::BaseDocument* document) {
  if (!host::GeIsMainThread()) return;
  for (host::BaseObject* projector : CollectSceneProjectors(document)) {
    // The data flag has the projector built again; the description flag has its entries and menus
    // adapted again.
    projector->SetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_DESCRIPTION);
  }
}

}  // namespace kavel
