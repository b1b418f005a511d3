#include "plugin/interaction/scene_rebuild.h"

#include "engine/base/change_hash.h"
#include "host/loop/events.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

constexpr std::uint64_t kUnsettled = 0;

std::uint64_t SceneStateHash(const host::BaseDocument& document) {
  ChangeHash hash;
  hash.Mix(PrefsCameraMapping()).Mix(PrefsLightKeeperCount());
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&document);
  for (const host::BaseObject* projector : projectors) {
    hash.Mix(projector->GetGUID())
        .Mix(projector->GetBit(host::BIT_ACTIVE))
        .Mix(projector->GetDirty(kAnyOwnChange));
  }
  // A wall that moves into a beam changes no projector, nor does the deletion of its material.
  if (!projectors.empty()) {
    hash.Mix(document.GetHDirty(kAnyChangeBelow | host::HDIRTYFLAGS_MATERIAL));
  }
  return hash.Value();
}

std::uint32_t HierarchyCount(const host::BaseDocument& document) {
  return document.GetHDirty(host::HDIRTYFLAGS_OBJECT_HIERARCHY);
}

// A mapped slide glows, and its projector is built without a light.
void ResyncAllSlideMaterials(const host::BaseDocument& document) {
  for (host::BaseObject* projector : CollectSceneProjectors(&document)) {
    projector->SetDirty(host::DIRTYFLAGS_DATA);
    SyncSlideMaterialState(projector);
  }
}

}  // namespace

// With the mapping off, an undo or a paste can still bring in objects that carry its tags.
bool SceneRebuild::IsWanted(const host::BaseDocument& document) const {
  return PrefsCameraMapping() || mapping_on_ != false ||
         hierarchy_count_ != HierarchyCount(document);
}

bool SceneRebuild::HasSceneChanged(const host::BaseDocument& document) const {
  return SceneStateHash(document) != state_hash_;
}

void SceneRebuild::RunRebuild(host::BaseDocument& document) {
  const bool on = PrefsCameraMapping();
  const bool switched = mapping_on_ == !on;
  mapping_on_ = on;
  if (switched) ResyncAllSlideMaterials(document);
  const bool unsettled =
      on ? mapping_.RebuildCameraMapping(document) : mapping_.ClearCameraMapping(document);
  hierarchy_count_ = HierarchyCount(document);

  if (switched || unsettled) {
    state_hash_ = kUnsettled;
    host::EventAdd();
  } else {
    state_hash_ = SceneStateHash(document);
  }
}

}  // namespace kavel
