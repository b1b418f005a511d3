// A closed surface that grows ring by ring: lenses and probes are made of such tubes. Safe on any
// thread.
#pragma once

#include <cstdint>
#include <span>
#include <utility>
#include <vector>

#include "engine/geometry/poly_mesh.h"

namespace kavel {

using Ring = std::vector<Vector3D>;

// Cosine and sine of `sides` even steps around a circle: computed once for all rings of a tube.
std::vector<Point2> UnitCircle(int sides);

// The circle around `centre`, across the unit vector `direction`, counter-clockwise for whom it
// points at. All rings of one tube start at the same side.
Ring MakeTubeRing(const Vector3D& centre, const Vector3D& direction, std::span<const Point2> circle,
                  double radius);

// Rings have the same number of points and run counter-clockwise for whom the tube grows towards.
class RingTube {
 public:
  // For `rings` rings of `sides` points, as far as that is known.
  RingTube(std::size_t rings, std::size_t sides) {
    polys_.points.reserve(rings * sides + 2);
    polys_.faces.reserve((rings + 1) * sides);
  }

  // Joins `ring` to the last one.
  void Append(const Ring& ring);
  // Close the first ring and the last one by triangles around a point.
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
