/*
 * Builds cameras with the optics of a projector's beams and lets mapping cameras copy their place
 * and lens. The projector's own camera is reused from the old cache where possible, while the
 * hidden camera of a stack unit is made anew and carries a number. The collectors find both kinds
 * in a cache, and SyncProjectorCameraMapping pairs them by number with the mapping cameras among
 * the projector's children. FollowCamera writes only what differs, so syncing a settled scene
 * again changes nothing.
 */
#include "plugin/projector/scene/cameras.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/beam/projection_light.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/node_bits.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/protection_tag.h"

namespace kavel {
namespace {

// Centimetres beyond the gate or the lens front, so that these lie just before the clipping plane
// and are cut away.
constexpr double kClipBehindGate = 0.01;

// Differences up to which a mapping camera counts as being in place.
constexpr double kSamePosition = 1e-4;
// Applied to the axis vectors, so it covers a difference in scale as well as in rotation.
constexpr double kSameAxis = 1e-7;

// The same four values that ApplyCameraIntrinsics writes; a lens value added there has to be added
// here to reach the mapping cameras.
constexpr Param<double> kLensParameters[] = {{host::CAMERA_APERTURE},
                                             {host::CAMERA_FOCUS},
                                             {host::CAMERA_FILM_OFFSET_X},
                                             {host::CAMERA_FILM_OFFSET_Y}};

host::Owned<host::BaseObject> MakeProtectedCamera() {
  host::Owned<host::BaseObject> camera = host::BaseObject::Alloc(host::Ocamera);
  if (camera == nullptr) return nullptr;
  camera->SetName(kProjectorCameraName);
  // If the tag cannot be made, the camera is still returned, only without its locks.
  if (host::BaseTag* tag = camera->MakeTag(host::Tprotection)) {
    for (const auto& lock : {PROTECTION_POSITION, PROTECTION_ROTATION, PROTECTION_SCALE}) {
      Set(*tag, lock, 1);
    }
    tag->ChangeNBit(NBIT_UNLISTED, true);
  }
  return camera;
}

bool StandsElsewhere(const host::Matrix& a, const host::Matrix& b) {
  return Length(a.off - b.off) > kSamePosition || Length(a.v1 - b.v1) > kSameAxis ||
         Length(a.v2 - b.v2) > kSameAxis || Length(a.v3 - b.v3) > kSameAxis;
}

bool FollowPlace(host::BaseObject& follower, const host::Matrix& world) {
  if (!StandsElsewhere(follower.GetMg(), world)) return false;
  // Below a parent that is scaled to nothing the place cannot be reached; one try is enough.
  const host::Matrix local = Inverse(follower.GetUpMg()) * world;
  if (!StandsElsewhere(follower.GetMl(), local)) return false;
  follower.SetMl(local);
  return true;
}

}  // namespace

void ApplyCameraIntrinsics(host::BaseObject& camera, const CameraIntrinsics& intrinsics) {
  camera.SetParameter(host::CAMERA_APERTURE, intrinsics.sensor_mm);
  camera.SetParameter(host::CAMERA_FOCUS, intrinsics.focal_mm);
  camera.SetParameter(host::CAMERA_FILM_OFFSET_X, intrinsics.offset_x_widths);
  // The host counts this offset the other way round: 0.25 heights become -0.25.
  camera.SetParameter(host::CAMERA_FILM_OFFSET_Y, -intrinsics.offset_y_heights);
}

host::Owned<host::BaseObject> BuildProjectorCamera(host::BaseObject* old_cache,
                                                   const BeamFrame& beam,
                                                   const ProjectionParams& picture,
                                                   double clearance, double lens_overhang) {
  host::BaseObject* old = FindProjectorCamera(old_cache);
  // Remove passes the ownership on, so the camera outlives the old cache and brings its name and
  // its tag with it.
  host::Owned<host::BaseObject> camera = old != nullptr ? old->Remove() : MakeProtectedCamera();
  if (camera == nullptr) return nullptr;
  {
    // The camera's own locks cover the placement below; the block limits their lifting to this one
    // write.
    const LiftedProtection lifted(*camera,
                                  {PROTECTION_POSITION, PROTECTION_ROTATION, PROTECTION_SCALE});
    camera->SetMl(BeamFrameToAimMatrix(beam));
  }
  camera->SetParameter(host::CAMERA_NEAR_CLIPPING, true);
  // The farther of gate and lens front decides: with the gate at 6 cm and an overhang of 9, the
  // plane lies at 9.01.
  camera->SetParameter(
      host::CAMERA_NEAR_DISTANCE,
      std::fmax(ProjectionGateScale(picture, clearance) * picture.throw_ratio, lens_overhang) +
          kClipBehindGate);
  ApplyCameraIntrinsics(*camera, ProjectorCameraIntrinsics(picture));
  return camera;
}

host::Owned<host::BaseObject> BuildStackMapCamera(const BeamFrame& beam,
                                                  const ProjectionParams& picture,
                                                  std::int32_t number) {
  host::Owned<host::BaseObject> camera = host::BaseObject::Alloc(host::Ocamera);
  if (camera == nullptr) return nullptr;
  camera->SetName("StackMapCamera");
  camera->SetMl(BeamFrameToAimMatrix(beam));
  ApplyCameraIntrinsics(*camera, ProjectorCameraIntrinsics(picture));
  // Has to be above 0, or CollectNumberedCameras passes the camera over.
  Set(*camera, CAMERA_UNIT_NUMBER, number);
  camera->ChangeNBit(NBIT_EDITOR_HIDE, true);
  return camera;
}

// The pointers are not owned and are valid only as long as the objects that were walked.
std::vector<NumberedCamera> CollectNumberedCameras(host::BaseObject* first) {
  std::vector<NumberedCamera> cameras;
  for (host::BaseObject& object : SceneWalk(first)) {
    if (object.GetType() != host::Ocamera) continue;
    const std::int32_t number = Get(object.Data(), CAMERA_UNIT_NUMBER);
    if (number > 0) cameras.push_back({number, &object});
  }
  return cameras;
}

std::vector<NumberedCamera> CollectProjectorCameras(host::BaseObject* cache) {
  host::BaseObject* own = FindProjectorCamera(cache);
  if (own == nullptr) return {};
  std::vector<NumberedCamera> cameras = CollectNumberedCameras(cache);
  if (cameras.empty()) cameras.push_back({0, own});
  return cameras;
}

bool FollowCamera(host::BaseObject& follower, const host::BaseObject& camera) {
  bool changed = FollowPlace(follower, camera.GetMg());
  for (const Param<double>& param : kLensParameters) {
    const double wanted = Get(camera, param);
    const double current = Get(follower, param);
    // A NaN is unequal to itself, so without the second test it would be written again and
    // reported as a change on each call.
    if (current == wanted || (std::isnan(current) && std::isnan(wanted))) continue;
    Set(follower, param, wanted);
    changed = true;
  }
  return changed;
}

void SyncProjectorCameraMapping(host::BaseObject& projector) {
  // Filled at the first mapping camera, so a projector without one does not have its cache walked.
  std::optional<std::vector<NumberedCamera>> cameras;
  for (host::BaseObject* child = projector.GetDown(); child != nullptr; child = child->GetNext()) {
    if (!IsMappingCamera(*child)) continue;
    if (!cameras) cameras = CollectProjectorCameras(projector.GetCache());
    // The number 0 finds the projector's own camera, which is listed under it only when there are
    // no numbered ones.
    const auto source = std::ranges::find(*cameras, Get(child->Data(), CAMERA_UNIT_NUMBER),
                                          &NumberedCamera::number);
    // If the number has no camera, such as 3 after a stack shrank to two units, the mapping camera
    // stays where it is.
    if (source != cameras->end()) FollowCamera(*child, *source->camera);
  }
}

}  // namespace kavel
