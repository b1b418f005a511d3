/*
 * Tracks which receivers one map camera sees and collects in `refresh` those whose tags must be
 * synced. A changed frustum tests all receivers again, an unchanged one only those that changed.
 * Receivers lost by a move wait in `lost_` until the second rebuild in a row that finds the
 * frustum unchanged. Gone addresses are dropped first, so that they never reach `refresh`.
 */
#include "plugin/interaction/camera_hits.h"

#include <utility>

#include "engine/base/change_hash.h"
#include "plugin/base/projector_links.h"

namespace kavel {
namespace {

// Compares by bits, so that a camera with NaN in its matrix comes to rest too.
std::uint64_t FrustumHash(const std::optional<Frustum>& frustum) {
  ChangeHash hash;
  if (!frustum) return hash.Value();
  for (const auto& [normal, offset] : *frustum) {
    hash.Mix(normal.x).Mix(normal.y).Mix(normal.z).Mix(offset);
  }
  return hash.Value();
}

std::uint64_t TagKey(const MapCameraRecord& record) {
  return ChangeHash().Mix(HashObjectIdentity(record.material)).Mix(record.aspect).Value();
}

}  // namespace

void CameraHitState::Update(const MapCameraRecord& record, const ReceiverCache& receivers,
                            const ReceiverCache::Changes& changes, ObjectSet& refresh) {
  Forget(changes);
  if (const std::uint64_t key = TagKey(record); std::exchange(tag_key_, key) != key) {
    // A new slide or aspect alters the tags in the beam even when the frustum stays the same.
    refresh.insert(hits_.begin(), hits_.end());
  }
  const std::uint64_t hash = FrustumHash(record.frustum);
  if (std::exchange(frustum_hash_, hash) != hash) {
    // Must be stored before Recompute, whose tests read it through Sees.
    frustum_ = record.frustum;
    Recompute(receivers, refresh);
    return;
  }
  ReleaseLostWhenQuiet(refresh);
  for (host::BaseObject* object : changes.changed) {
    Retest(object, receivers.All().at(object).corners);
  }
}

void CameraHitState::Abandon(const ReceiverCache::Changes& changes, ObjectSet& refresh) {
  Forget(changes);
  refresh.merge(hits_);
  refresh.merge(lost_);
}

void CameraHitState::Forget(const ReceiverCache::Changes& changes) {
  for (host::BaseObject* address : changes.gone) {
    hits_.erase(address);
    lost_.erase(address);
  }
}

void CameraHitState::Recompute(const ReceiverCache& receivers, ObjectSet& refresh) {
  // With old hits A and B and a camera that now sees B and C, C goes to `refresh`, A to `lost_`,
  // and B needs nothing.
  ObjectSet left = std::exchange(hits_, {});
  for (const auto& [object, bounds] : receivers.All()) {
    if (!Sees(bounds.corners)) continue;
    hits_.insert(object);
    lost_.erase(object);
    if (left.erase(object) == 0) refresh.insert(object);
  }
  lost_.merge(left);
  quiet_ = false;
}

void CameraHitState::ReleaseLostWhenQuiet(ObjectSet& refresh) {
  if (!std::exchange(quiet_, true)) return;
  refresh.insert(lost_.begin(), lost_.end());
  lost_.clear();
}

void CameraHitState::Retest(host::BaseObject* object, const BoxCorners& corners) {
  if (Sees(corners)) {
    hits_.insert(object);
  } else {
    // Not moved to `lost_`: the caller refreshes a changed receiver in this same rebuild.
    hits_.erase(object);
  }
}

bool CameraHitState::Sees(const BoxCorners& corners) const {
  return frustum_.has_value() && BoxMayIntersectFrustum(*frustum_, corners);
}

}  // namespace kavel
