// The normals of a mesh: per polygon and, where a Phong tag smooths the edges, per corner.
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

  // False for a polygon with out-of-range point indices, which has no normal.
  bool IsWhole(std::int32_t polygon) const { return whole_[polygon]; }
  // A unit vector, or zero for a degenerate polygon.
  Vector OfPolygon(std::int32_t polygon) const { return Normalized(normals_[polygon]); }
  Vector AtCorner(std::int32_t polygon, std::int32_t point) const;

 private:
  template <class Visit>
  void VisitCorners(std::span<const CPolygon> polygons, const Visit& visit) const;
  void FindNeighbours(std::span<const CPolygon> polygons, std::size_t points);

  std::vector<bool> whole_;
  std::vector<Vector> normals_;  // length proportional to the polygon's area
  double sharpest_ = 1;          // cosine of the largest angle that is smoothed away

  // The polygons adjacent to each point, concatenated point by point; empty if nothing is smoothed.
  std::vector<std::int32_t> begins_;
  std::vector<std::int32_t> neighbours_;
};

}  // namespace host
