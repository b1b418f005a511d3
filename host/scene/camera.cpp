/*
 * Reads a camera's optics from its parameters and replaces values that no projection could use, so
 * that callers need not check them.
 */
#include "host/scene/camera.h"

#include <cmath>

#include "host/scene/object.h"

namespace host {

CameraLens LensOf(const BaseObject& camera) {
  const CameraLens standard;
  const auto length = [&camera](std::int32_t id, double fallback) {
    const double value = camera.Data().GetFloat(id, fallback);
    return value > 0 && std::isfinite(value) ? value : fallback;
  };
  return {length(CAMERA_FOCUS, standard.focus), length(CAMERA_APERTURE, standard.aperture),
          camera.Data().GetFloat(CAMERA_FILM_OFFSET_X),
          camera.Data().GetFloat(CAMERA_FILM_OFFSET_Y)};
}

double NearClippingOf(const BaseObject& camera) {
  if (!camera.Data().GetBool(CAMERA_NEAR_CLIPPING)) return 0;
  // For a NaN distance fmax returns its other argument, so NaN gives 0, as a negative distance
  // does.
  return std::fmax(0, camera.Data().GetFloat(CAMERA_NEAR_DISTANCE));
}

}  // namespace host
