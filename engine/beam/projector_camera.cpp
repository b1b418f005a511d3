/*
 * Converts the projector's throw ratio and shifts to camera terms, and derives a culling window
 * from such a camera.
 */
#include "engine/beam/projector_camera.h"

#include <algorithm>

namespace kavel {

CameraIntrinsics ProjectorCameraIntrinsics(const ProjectionParams& params) {
  // The film width over the focal length must equal 1 / throw ratio, so a ratio of 2 gives 72 mm.
  return {.focal_mm = 36 * OneUnlessPositive(params.throw_ratio),
          .sensor_mm = 36,
          .offset_x_widths = params.shift_h,
          .offset_y_heights = params.shift_v / OneUnlessPositive(params.aspect)};
}

ImageWindow CameraCullWindow(const CameraIntrinsics& camera, double aspect, double margin) {
  const double width = camera.sensor_mm / std::max(1e-6, camera.focal_mm);
  const double height = OneUnlessPositive(aspect) * width;
  // Taking the shift's magnitude widens both sides equally, which keeps the window centred.
  const double x = width * (margin + std::fabs(camera.offset_x_widths) + 0.5);
  const double y = height * (margin + std::fabs(camera.offset_y_heights) + 0.5);
  return {-x, x, -y, y, x, y};
}

}  // namespace kavel
