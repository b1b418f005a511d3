// The texture tags that project a slide through a map camera. Tags without the mapping mark are
// never touched, and no change is recorded for undo. Main thread.
#pragma once

#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "plugin/interaction/camera_hits.h"

namespace kavel {

struct MappedCamera {
  MapCameraRecord record;
  const CameraHitState* hits = nullptr;
};

// One pass over any number of objects.
class MapTagPass {
 public:
  explicit MapTagPass(std::span<const MappedCamera> cameras);

  struct Outcome {
    bool changed = false;
    bool complete = true;  // false when a tag could not be made
  };
  // Leaves the object with one current tag for each camera that sees it, after its other tags.
  Outcome SyncMapTextureTags(host::BaseObject& object);

 private:
  bool ReviewTags(host::BaseObject& object);
  std::optional<std::size_t> CameraIndexOf(const host::BaseTag& tag) const;
  host::Owned<host::BaseTag> MakeTag(std::size_t camera);

  std::span<const MappedCamera> cameras_;
  std::unordered_map<const host::BaseList2D*, std::size_t> indices_;  // into `cameras_`
  // Both by camera index.
  std::vector<host::Owned<host::BaseTag>> prototypes_;  // cloning beats writing eight parameters
  std::vector<bool> tagged_;                            // on the object at hand
};

// Returns whether the object had any.
bool RemoveMapTags(host::BaseObject& object);

}  // namespace kavel
