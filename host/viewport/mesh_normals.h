// The normals of a mesh: of its polygons and, where a Phong tag smooths the edges, at their
// corners.
#pragma once

#include <span>
#include <vector>

#include "host/scene/polygon_object.h"

namespace host {

class MeshNormals {
 public:
  // `points` are those of the object, in any space.
  MeshNormals(const PolygonObject& object, std::span<const CPolygon> polygons,
              std::span<const Vector> points);

  // False for a polygon that names points which do not exist. It has no normal.
  bool IsWhole(std::int32_t polygon) const { return whole_[polygon]; }
  // Length 1, or 0 where the polygon has no surface.
  Vector OfPolygon(std::int32_t polygon) const { return Normalized(normals_[polygon]); }
  Vector AtCorner(std::int32_t polygon, std::int32_t point) const;

 private:
  template <class Visit>
  void VisitCorners(std::span<const CPolygon> polygons, const Visit& visit) const;
  void FindNeighbours(std::span<const CPolygon> polygons, std::size_t points);

  std::vector<bool> whole_;
  std::vector<Vector> normals_;  // as long as the polygon is large
  double sharpest_ = 1;          // cosine of the largest angle that is smoothed away

  // The polygons around each point, one point's after the other's; empty when nothing is smoothed.
  std::vector<std::int32_t> begins_;
  std::vector<std::int32_t> neighbours_;
};

}  // namespace host
