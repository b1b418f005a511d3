/*
 * Builds a tube mesh by stacking rings of points and joining neighbouring rings with quads.
 * UnitCircle feeds MakeTubeRing, whose rings go to Append, and the two caps close the ends. A cap
 * needs an appended ring, since the first one sets sides_.
 */
#include "engine/geometry/ring_tube.h"

#include <cmath>
#include <numbers>

#include "engine/math/unit_vector.h"

namespace kavel {

std::vector<Point2> UnitCircle(int sides) {
  std::vector<Point2> circle;
  circle.reserve(sides);
  for (int k = 0; k < sides; ++k) {
    const double angle = 2 * std::numbers::pi * k / sides;
    circle.push_back({std::cos(angle), std::sin(angle)});
  }
  return circle;
}

Ring MakeTubeRing(const Vector3D& centre, const Vector3D& direction, std::span<const Point2> circle,
                  double radius) {
  // A direction along y has no usable cross product with y, so z steps in: (0, 1, 0) x (0, 0, 1) =
  // (1, 0, 0), already of unit length.
  const Vector3D u =
      UnitVector(Cross(direction, {0, 1, 0}), 1e-6).value_or(Cross(direction, {0, 0, 1}));
  const Vector3D w = Cross(direction, u);
  Ring ring;
  ring.reserve(circle.size());
  for (const Point2& at : circle) {
    ring.push_back(centre + radius * at.x * u + radius * at.y * w);
  }
  return ring;
}

void RingTube::Append(const Ring& ring) {
  const std::int32_t next = polys_.NextIndex();
  polys_.points.insert(polys_.points.end(), ring.begin(), ring.end());
  if (next == 0) sides_ = polys_.NextIndex();
  for (std::int32_t i = 0; next > 0 && i < sides_; ++i) {
    const std::int32_t j = (i + 1) % sides_;
    // With 4 sides, the second ring's last face is {3, 0, 4, 7}, which wraps round to the start.
    polys_.faces.push_back({last_ + i, last_ + j, next + j, next + i});
  }
  last_ = next;
}

void RingTube::CloseBack(const Vector3D& centre) {
  const std::int32_t point = polys_.NextIndex();
  polys_.points.push_back(centre);
  for (std::int32_t i = 0; i < sides_; ++i) {
    // The first ring starts at index 0. Repeating the last index makes a triangle, wound opposite
    // to CloseFront's.
    polys_.faces.push_back({point, (i + 1) % sides_, i, i});
  }
}

void RingTube::CloseFront(const Vector3D& apex) {
  const std::int32_t point = polys_.NextIndex();
  polys_.points.push_back(apex);
  for (std::int32_t i = 0; i < sides_; ++i) {
    const std::int32_t next = last_ + (i + 1) % sides_;
    polys_.faces.push_back({point, last_ + i, next, next});
  }
}

}  // namespace kavel
