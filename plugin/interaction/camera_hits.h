// Which receivers each map camera sees, kept from one rebuild to the next. Main thread.
#pragma once

#include <cstdint>
#include <optional>
#include <unordered_set>

#include "plugin/interaction/receivers.h"

namespace kavel {

using ObjectSet = std::unordered_set<host::BaseObject*>;

// A map camera as one rebuild finds it.
struct MapCameraRecord {
  const host::BaseObject* camera = nullptr;
  const host::BaseMaterial* material = nullptr;  // the projector's slide; may be null
  double aspect = 1;                             // width / height
  // Nullopt while the projector throws no picture or shines with its own light.
  std::optional<Frustum> frustum;
};

// A receiver that a moving camera leaves keeps its tag until the camera rests, so that a drag does
// not delete and make the same tags over and over.
class CameraHitState {
 public:
  // Call once in every rebuild. Adds to `refresh` the receivers whose tags the camera's changes
  // affect; those in `changes.changed` are the caller's to refresh.
  void Update(const MapCameraRecord& record, const ReceiverCache& receivers,
              const ReceiverCache::Changes& changes, ObjectSet& refresh);
  // For a camera that is gone: adds every receiver that may carry its tag.
  void Abandon(const ReceiverCache::Changes& changes, ObjectSet& refresh);

  bool NeedsTag(host::BaseObject* object) const { return hits_.contains(object); }
  bool MayKeepTag(host::BaseObject* object) const {
    return NeedsTag(object) || (frustum_.has_value() && lost_.contains(object));
  }
  // Whether it holds receivers that later rebuilds must release.
  bool IsWaiting() const { return !lost_.empty(); }

 private:
  void Forget(const ReceiverCache::Changes& changes);
  void Recompute(const ReceiverCache& receivers, ObjectSet& refresh);
  void ReleaseLostWhenQuiet(ObjectSet& refresh);
  void Retest(host::BaseObject* object, const BoxCorners& corners);
  bool Sees(const BoxCorners& corners) const;

  std::optional<Frustum> frustum_;
  std::uint64_t frustum_hash_ = 0;
  std::uint64_t tag_key_ = 0;
  ObjectSet hits_;
  ObjectSet lost_;      // left `hits_` when the camera moved
  bool quiet_ = false;  // the last rebuild found the camera unmoved
};

}  // namespace kavel
