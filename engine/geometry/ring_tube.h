// Builds a closed tube ring by ring, for lenses and probes. Thread-safe.
#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "engine/geometry/poly_mesh.h"

namespace kavel {

using Ring = std::vector<Vector3D>;

// Returns (cos, sin) for `sides` equal steps around a circle. Compute it once per tube.
std::vector<Point2> UnitCircle(int sides);

// Returns a ring around `centre`, perpendicular to the unit vector `direction` and
// counter-clockwise when that points at the viewer. All rings of a tube start on the same side.
Ring MakeTubeRing(const Vector3D& centre, const Vector3D& direction, std::span<const Point2> circle,
                  double radius);

// All rings must have the same number of points and run counter-clockwise when the tube grows
// towards the viewer.
class RingTube {
 public:
  // Reserves space for `rings` rings of `sides` points.
  RingTube(std::size_t rings, std::size_t sides) {
    polys_.points.reserve(rings * sides + 2);
    polys_.faces.reserve((rings + 1) * sides);
  }

  // Joins `ring` to the previous ring.
  void Append(const Ring& ring);
  // Cap the first and the last ring with a triangle fan.
  void CloseBack(const Vector3D& centre);
  void CloseFront(const Vector3D& apex);

  std::int32_t FaceCount() const { return static_cast<std::int32_t>(polys_.faces.size()); }
  PolyMesh Take() { return std::move(polys_); }

 private:
  PolyMesh polys_;
  std::int32_t sides_ = 0;
  std::int32_t last_ = 0;
};

}  // namespace kavel
