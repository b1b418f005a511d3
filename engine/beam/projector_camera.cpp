#include "engine/beam/projector_camera.h"

#include <algorithm>

namespace kavel {

CameraIntrinsics ProjectorCameraIntrinsics(const ProjectionParams& params) {
  return {.focal_mm = 36 * OneUnlessPositive(params.throw_ratio),
          .sensor_mm = 36,
          .offset_x_widths = params.shift_h,
          .offset_y_heights = params.shift_v / OneUnlessPositive(params.aspect)};
}

ImageWindow ProjectorImageWindow(const ProjectionParams& params) {
  const double throw_ratio = OneUnlessPositive(params.throw_ratio);
  const double half_h = 1 / (2 * throw_ratio);
  const double half_v = OneUnlessPositive(params.aspect) * half_h;
  const double x = params.shift_h / throw_ratio;
  const double y = params.shift_v / throw_ratio;
  return {x - half_h, x + half_h, y - half_v, y + half_v, half_h, half_v};
}

ImageWindow CameraCullWindow(const CameraIntrinsics& camera, double aspect, double margin) {
  const double width = camera.sensor_mm / std::max(1e-6, camera.focal_mm);
  const double height = OneUnlessPositive(aspect) * width;
  const double x = width * (margin + std::fabs(camera.offset_x_widths) + 0.5);
  const double y = height * (margin + std::fabs(camera.offset_y_heights) + 0.5);
  return {-x, x, -y, y, x, y};
}

SlideMapping ProjectorSlideMapping(const ProjectionParams& params) {
  const double half = 1 / (2 * OneUnlessPositive(params.throw_ratio));
  const double aspect = OneUnlessPositive(params.aspect);
  return {.norm_u = std::max(1e-6, 2 * half),
          .centre_u = 0.5 - params.shift_h,
          .norm_v = std::max(1e-6, 2 * aspect * half),
          .centre_v = 0.5 - params.shift_v / aspect};
}

double RectangleSolidAngle(const ImageWindow& window) {
  // The solid angle between the axis and a corner.
  const auto to_corner = [](double x, double y) {
    return std::atan(x * y / std::sqrt(1 + x * x + y * y));
  };
  return std::fabs(to_corner(window.x1, window.y1) - to_corner(window.x0, window.y1) -
                   to_corner(window.x1, window.y0) + to_corner(window.x0, window.y0));
}

}  // namespace kavel
