/*
 * Computes polygon normals by cross products and, for an object with a Phong tag, the list of
 * polygons around each point, from which AtCorner blends a smooth normal on request. The
 * constructor does all the preparation. Without the tag begins_ stays empty, which is how AtCorner
 * knows to return the flat normal.
 */
#include "host/render/mesh_normals.h"

#include <cmath>
#include <numeric>

namespace host {

MeshNormals::MeshNormals(const PolygonObject& object, std::span<const CPolygon> polygons,
                         std::span<const Vector> points)
    : whole_(polygons.size()), normals_(polygons.size()) {
  const auto exists = [points](std::int32_t point) {
    return point >= 0 && static_cast<std::size_t>(point) < points.size();
  };
  for (std::size_t i = 0; i < normals_.size(); ++i) {
    const CPolygon& p = polygons[i];
    whole_[i] = exists(p.a) && exists(p.b) && exists(p.c) && exists(p.d);
    // The product of the diagonals also serves triangles, where d equals c. A unit square gives
    // length 2, twice its area.
    if (whole_[i]) normals_[i] = Cross(points[p.c] - points[p.a], points[p.d] - points[p.b]);
  }
  if (const BaseTag* phong = object.GetTag(Tphong)) {
    const bool limited = phong->Data().GetBool(PHONGTAG_LIMIT);
    sharpest_ = limited ? std::cos(phong->Data().GetFloat(PHONGTAG_ANGLE)) : -1;
    FindNeighbours(polygons, points.size());
  }
}

template <class Visit>
void MeshNormals::VisitCorners(std::span<const CPolygon> polygons, const Visit& visit) const {
  for (std::size_t i = 0; i < polygons.size(); ++i) {
    const CPolygon& polygon = polygons[i];
    const auto id = static_cast<std::int32_t>(i);
    if (!whole_[i]) continue;
    for (const std::int32_t point : {polygon.a, polygon.b, polygon.c}) visit(id, point);
    // A triangle repeats c as d; visiting it twice would weigh the polygon double at that point.
    if (polygon.d != polygon.c) visit(id, polygon.d);
  }
}

void MeshNormals::FindNeighbours(std::span<const CPolygon> polygons, std::size_t points) {
  begins_.resize(points + 1);
  VisitCorners(polygons, [this](std::int32_t, std::int32_t point) { ++begins_[point + 1]; });
  // Turns counts into start offsets: for triangles 0 1 2 and 2 1 3 the counts 0 1 2 2 1 become 0 1
  // 3 5 6.
  std::partial_sum(begins_.begin(), begins_.end(), begins_.begin());
  neighbours_.resize(begins_.back());
  std::vector<std::int32_t> next = begins_;
  VisitCorners(polygons, [this, &next](std::int32_t polygon, std::int32_t point) {
    neighbours_[next[point]++] = polygon;
  });
}

Vector MeshNormals::AtCorner(std::int32_t polygon, std::int32_t point) const {
  const Vector own = OfPolygon(polygon);
  if (begins_.empty()) return own;
  Vector sum;
  for (std::int32_t i = begins_[point]; i < begins_[point + 1]; ++i) {
    const Vector& normal = normals_[neighbours_[i]];
    // The stored normals are not unit length, so the cosine is scaled by the length, and larger
    // polygons weigh more in the sum.
    if (Dot(own, normal) >= sharpest_ * Length(normal)) sum += normal;
  }
  return Normalized(sum);
}

}  // namespace host
