// Shows the pictures of projectors that have no real light: every receiver in such a beam carries a
// tag that projects the slide through a map camera. The work is incremental, and a scene that is in
// step is not written to. Main thread, outside any evaluation.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "plugin/interaction/light_keepers.h"
#include "plugin/interaction/map_tags.h"

namespace kavel {

// One for each document.
class CameraMapping {
 public:
  // Returns whether another rebuild must follow: the document changed, or tags wait for a camera to
  // come to rest.
  bool RebuildCameraMapping(host::BaseDocument& document);
  // Removes every map camera and map tag. Returns whether there were any.
  bool ClearCameraMapping(host::BaseDocument& document);

 private:
  void UpdateHits(std::vector<MappedCamera>& cameras, const ReceiverCache::Changes& changes);
  bool RefreshTags(const std::vector<MappedCamera>& cameras);

  LightKeepers keepers_;
  ReceiverCache receivers_;
  // By the camera's HashObjectIdentity: a new camera may have the address of a deleted one.
  std::unordered_map<std::uint64_t, CameraHitState> hit_states_;
  // The objects whose tags must be synced. Between rebuilds, those for which a tag could not be
  // made.
  ObjectSet refresh_;
  bool needs_full_pass_ = true;
};

}  // namespace kavel
