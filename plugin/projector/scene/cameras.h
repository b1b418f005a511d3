// The cameras that see exactly what a projector lights, and the mapping cameras that follow them.
// Any thread that may use the object.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/beam/projector_camera.h"
#include "host/scene/object.h"

namespace kavel {

void ApplyCameraIntrinsics(host::BaseObject& camera, const CameraIntrinsics& intrinsics);

// The projector's own camera, which clips away the gate at `clearance` centimetres and a lens that
// reaches `lens_overhang` in front of it. It is taken out of `old_cache` if that has one, so that a
// view which looks through it keeps it. Null when allocation fails.
host::Owned<host::BaseObject> BuildProjectorCamera(host::BaseObject* old_cache,
                                                   const BeamFrame& beam,
                                                   const ProjectionParams& picture,
                                                   double clearance, double lens_overhang);
// The camera of one unit of a stack. Null when allocation fails.
host::Owned<host::BaseObject> BuildStackMapCamera(const BeamFrame& beam,
                                                  const ProjectionParams& picture,
                                                  std::int32_t number);

struct NumberedCamera {
  std::int32_t number = 0;
  host::BaseObject* camera = nullptr;
};
// The cameras with a number above 0 from `first` on, siblings and descendants included.
std::vector<NumberedCamera> CollectNumberedCameras(host::BaseObject* first);
// The cameras that a projector's picture is mapped from: those of its units, or else its own with
// the number 0. Empty for a cache without its own camera.
std::vector<NumberedCamera> CollectProjectorCameras(host::BaseObject* cache);

// Gives `follower` the camera's place in the world and its lens. Returns whether it had to write.
bool FollowCamera(host::BaseObject& follower, const host::BaseObject& camera);

// Moves each mapping camera below the projector onto the generated camera of the same number and
// copies its lens. Leaves a camera that matches already untouched.
void SyncProjectorCameraMapping(host::BaseObject& projector);

}  // namespace kavel
