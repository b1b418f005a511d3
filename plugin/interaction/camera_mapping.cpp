/*
 * Brings map cameras and map tags in step with the projectors. A rebuild hands out the real
 * lights, syncs and records the map cameras, updates the receiver cache, lets each camera's state
 * find its hits, and then syncs the tags of the objects gathered in `refresh_`. Each stage reads
 * what the one before it left, so the order must stay. Clearing removes the artifacts and forgets
 * the incremental state, which makes the next rebuild a full one.
 */
#include "plugin/interaction/camera_mapping.h"

#include <algorithm>
#include <utility>

#include "plugin/base/frame_conversions.h"
#include "plugin/base/scene_walk.h"
#include "plugin/interaction/map_cameras.h"
#include "plugin/materials/materials.h"

namespace kavel {
namespace {

double PictureAspect(const host::BaseObject& projector) {
  const std::int32_t width = Get(projector.Data(), COMPUTED_MATRIX_WIDTH);
  const std::int32_t height = Get(projector.Data(), COMPUTED_MATRIX_HEIGHT);
  // A picture of 1024 by 768 gives 1.333. If either size is not positive, 16:9 stands in, so the
  // result can always be inverted in FrustumOf.
  return width > 0 && height > 0 ? static_cast<double>(width) / height : 16.0 / 9;
}

// The window takes height over width, hence the inverse of `aspect`: 0.75 for a 4:3 picture.
Frustum FrustumOf(const host::BaseObject& camera, double aspect) {
  const auto read = [&](host::CameraParameters id) { return Get(camera, Param<double>{id}); };
  const ImageWindow window =
      CameraCullWindow({.focal_mm = read(host::CAMERA_FOCUS),
                        .sensor_mm = read(host::CAMERA_APERTURE),
                        .offset_x_widths = read(host::CAMERA_FILM_OFFSET_X),
                        .offset_y_heights = -read(host::CAMERA_FILM_OFFSET_Y)},
                       1 / aspect);
  const host::Matrix world = WithUnitAxes(camera.GetMg());
  return FrustumPlanes(
      ToDreulPoint(world.off),
      {.forward = ToDreulDir(world.v3), .right = ToDreulDir(world.v1), .up = ToDreulDir(world.v2)},
      window);
}

// Makes the slide if it is missing. Null when that fails.
const host::BaseMaterial* SlideOf(host::BaseObject& projector) {
  const auto linked = [&] {
    return LinkedMaterial(projector, PROJECTOR_SLIDE_MATERIAL, projector.GetDocument());
  };
  if (linked() == nullptr) RefreshSlideMaterial(&projector);
  return linked();
}

// A tag shows in the views and in renders alike, so a projector that is hidden in one of them still
// throws its picture in both.
bool ThrowsMappedPicture(const host::BaseObject& projector) {
  return Shines(projector) && ProjectionBoxSuppressed(&projector);
}

// Syncs the projector's map cameras and appends their records. Returns whether a camera changed.
bool RecordMapCameras(host::BaseObject& projector, std::vector<MappedCamera>& cameras) {
  const std::vector<NumberedCamera> wanted = CollectProjectorCameras(projector.GetCache());
  // Leaves before the sync, which would take an empty list as an order to delete every map camera.
  if (wanted.empty()) return false;  // not built yet
  const MapCameras synced = SyncMapCameras(projector, wanted);
  const bool mapped = ThrowsMappedPicture(projector);
  MapCameraRecord record;
  record.material = SlideOf(projector);
  record.aspect = PictureAspect(projector);
  for (const host::BaseObject* camera : synced.cameras) {
    record.camera = camera;
    // Cameras of an unmapped projector are recorded too, without a frustum. They then see nothing,
    // but their hit states live on.
    if (mapped) record.frustum = FrustumOf(*camera, record.aspect);
    cameras.push_back({.record = record});
  }
  return synced.changed;
}

// Returns whether it removed anything.
bool RemoveCameraMappingArtifacts(host::BaseDocument& document) {
  bool removed = false;
  document.VisitObjects([&](host::BaseObject& object) {
    if (IsMappingCamera(object)) {
      DeleteMapCamera(object);
      removed = true;
    } else {
      // Written with |= so that the tags are removed from every object, not just up to the first
      // that had some.
      removed |= RemoveMapTags(object);
    }
  });
  return removed;
}

}  // namespace

bool CameraMapping::RebuildCameraMapping(host::BaseDocument& document) {
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&document);
  bool changed = keepers_.UpdateLightKeepers(document, projectors);
  std::vector<MappedCamera> cameras;
  for (host::BaseObject* projector : projectors) changed |= RecordMapCameras(*projector, cameras);

  // A new or changed receiver may carry any tags: it can be a copy, or come back from an undo.
  const ReceiverCache::Changes changes = receivers_.Update(document);
  // An object whose tag could not be made stays in the set between rebuilds and may have been
  // deleted since. It must go before RefreshTags dereferences it.
  for (host::BaseObject* address : changes.gone) refresh_.erase(address);
  refresh_.insert(changes.changed.begin(), changes.changed.end());
  refresh_.insert(changes.demoted.begin(), changes.demoted.end());
  // On the first rebuild, and on the first after a clear, nothing is known about tags already in
  // the scene, so every object is synced, receiver or not.
  if (std::exchange(needs_full_pass_, false)) {
    for (host::BaseObject& object : SceneWalk(document)) refresh_.insert(&object);
  }

  UpdateHits(cameras, changes);
  changed |= RefreshTags(cameras);
  return changed || std::ranges::any_of(hit_states_,
                                        [](const auto& entry) { return entry.second.IsWaiting(); });
}

void CameraMapping::UpdateHits(std::vector<MappedCamera>& cameras,
                               const ReceiverCache::Changes& changes) {
  auto vanished = std::exchange(hit_states_, {});
  for (MappedCamera& camera : cameras) {
    const std::uint64_t identity = HashObjectIdentity(camera.record.camera);
    // Carries the state over from the last rebuild. For a new camera `extract` yields an empty
    // node, which `insert` ignores, and the next line creates a fresh state.
    hit_states_.insert(vanished.extract(identity));
    CameraHitState& state = hit_states_[identity];
    state.Update(camera.record, receivers_, changes, refresh_);
    // Later insertions do not move the elements of an unordered_map, so the pointer holds through
    // RefreshTags.
    camera.hits = &state;
  }
  // What is left belongs to cameras that no record names any more.
  for (auto& [identity, state] : vanished) state.Abandon(changes, refresh_);
}

// Returns whether a tag changed.
bool CameraMapping::RefreshTags(const std::vector<MappedCamera>& cameras) {
  MapTagPass pass(cameras);
  bool changed = false;
  // The set is emptied before the loop, so an object inserted inside it waits for the next rebuild
  // and does not disturb the iteration.
  for (host::BaseObject* object : std::exchange(refresh_, {})) {
    const MapTagPass::Outcome outcome = pass.SyncMapTextureTags(*object);
    if (!outcome.complete) refresh_.insert(object);
    if (!outcome.changed) continue;
    // The tags changed after the cache was updated, so its hash of the object has to be taken
    // again.
    receivers_.Rehash(*object);
    changed = true;
  }
  return changed;
}

bool CameraMapping::ClearCameraMapping(host::BaseDocument& document) {
  const bool removed = RemoveCameraMappingArtifacts(document);
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&document);
  for (host::BaseObject* projector : projectors) SyncSlideMaterialState(projector);
  // `keepers_` is not reset, so the order of selection is still followed while nothing is mapped.
  keepers_.StampNewSelections(projectors);
  receivers_ = {};
  hit_states_.clear();
  refresh_.clear();
  needs_full_pass_ = true;
  return removed;
}

}  // namespace kavel
