// Rectangles in a view, in pixels, with y growing downwards. Plain values.
#pragma once

#include <cstdint>

#include "engine/math/vector3d.h"

namespace kavel {

inline Point2 PixelAt(std::int32_t x, std::int32_t y) {
  return {static_cast<double>(x), static_cast<double>(y)};
}

struct ScreenBox {
  double x0 = 0;
  double y0 = 0;
  double x1 = 0;
  double y1 = 0;

  // The square that reaches `half` to each side.
  static ScreenBox Around(Point2 centre, double half) {
    return {centre.x - half, centre.y - half, centre.x + half, centre.y + half};
  }

  Point2 Centre() const { return {(x0 + x1) / 2, (y0 + y1) / 2}; }
  // The edges count as inside.
  bool Contains(Point2 p) const { return p.x >= x0 && p.x <= x1 && p.y >= y0 && p.y <= y1; }

  friend bool operator==(const ScreenBox&, const ScreenBox&) = default;
};

// The part of a window in which a view shows its image.
struct ScreenFrame {
  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t right = 0;
  std::int32_t bottom = 0;

  Point2 Size() const {
    return {static_cast<double>(right) - left, static_cast<double>(bottom) - top};
  }
  Point2 Centre() const { return {left + Size().x / 2, top + Size().y / 2}; }
};

}  // namespace kavel
