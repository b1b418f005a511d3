/*
 * Derives a projector's window of tangents, and the mapping from tangents to the slide, from its
 * throw ratio, aspect and shift, and measures the solid angle of such a window.
 */
#include "calculations/beam/picture_window.h"

#include <algorithm>
#include <cmath>

namespace kavel {

// Shifts are fractions of the picture's width, and that width spans 1 / throw_ratio in tangents.
// Throw ratio 2, aspect 0.5 and shift_h 0.1 give half_h 0.25, half_v 0.125 and x from -0.2 to 0.3.
ImageWindow ProjectorImageWindow(const ProjectionParams& params) {
  const double throw_ratio = OneUnlessPositive(params.throw_ratio);
  const double half_h = 1 / (2 * throw_ratio);
  const double half_v = OneUnlessPositive(params.aspect) * half_h;
  const double x = params.shift_h / throw_ratio;
  const double y = params.shift_v / throw_ratio;
  return {x - half_h, x + half_h, y - half_v, y + half_v, half_h, half_v};
}

SlideMapping ProjectorSlideMapping(const ProjectionParams& params) {
  const double half = 1 / (2 * OneUnlessPositive(params.throw_ratio));
  const double aspect = OneUnlessPositive(params.aspect);
  // The norms are the window's full width and height; the floor keeps the caller's division
  // finite. Throw ratio 2 and shift_h 0.1 give norm_u 0.5 and centre_u 0.4, so the left edge at
  // -0.2 maps to 0. shift_v is divided by the aspect to turn widths into heights.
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
  // The corner terms carry the sign of x * y, so the four add up also when the window contains the
  // axis. Edges at -1 and 1 give 4 * pi / 6, about 2.094. Swapped edges flip only the sign, which
  // fabs removes.
  return std::fabs(to_corner(window.x1, window.y1) - to_corner(window.x0, window.y1) -
                   to_corner(window.x1, window.y0) + to_corner(window.x0, window.y0));
}

}  // namespace kavel
