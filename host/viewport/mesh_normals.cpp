/*
 * Derives polygon normals from the corner points and, given a Phong tag, smooths them at the
 * corners. The constructor computes the normals first, then FindNeighbours lists the polygons
 * around each point, whose normals AtCorner sums.
 */
#include "host/viewport/mesh_normals.h"

#include <cmath>
#include <numeric>

namespace host {

MeshNormals::MeshNormals(const PolygonObject& object, const std::vector<Vector>& points)
    : whole_(object.GetPolygonCount()), normals_(object.GetPolygonCount()) {
  const auto exists = [&points](std::int32_t point) {
    return point >= 0 && static_cast<std::size_t>(point) < points.size();
  };
  for (std::size_t i = 0; i < normals_.size(); ++i) {
    const CPolygon& p = object.GetPolygonR()[i];
    whole_[i] = exists(p.a) && exists(p.b) && exists(p.c) && exists(p.d);
    // The cross product of the diagonals is twice the area long, so larger polygons weigh more in
    // AtCorner. This also holds for a triangle, whose d equals c.
    if (whole_[i]) normals_[i] = Cross(points[p.c] - points[p.a], points[p.d] - points[p.b]);
  }
  if (const BaseTag* phong = object.GetTag(Tphong)) {
    const bool limited = phong->Data().GetBool(PHONGTAG_LIMIT);
    // A cosine of -1 admits every angle.
    sharpest_ = limited ? std::cos(phong->Data().GetFloat(PHONGTAG_ANGLE)) : -1;
    FindNeighbours(object);
  }
}

template <class Visit>
void MeshNormals::VisitCorners(const PolygonObject& object, const Visit& visit) const {
  for (std::int32_t i = 0; i < object.GetPolygonCount(); ++i) {
    const CPolygon& polygon = object.GetPolygonR()[i];
    if (!whole_[i]) continue;
    for (const std::int32_t point : {polygon.a, polygon.b, polygon.c}) visit(i, point);
    // A triangle repeats c as d and would otherwise be counted twice there.
    if (polygon.d != polygon.c) visit(i, polygon.d);
  }
}

void MeshNormals::FindNeighbours(const PolygonObject& object) {
  begins_.resize(object.GetPointCount() + 1);
  // Counting one slot ahead makes the sums the start of each list: counts of 2, 1 and 3 give 0, 2,
  // 3, 6.
  VisitCorners(object, [this](std::int32_t, std::int32_t point) { ++begins_[point + 1]; });
  std::partial_sum(begins_.begin(), begins_.end(), begins_.begin());
  polygons_.resize(begins_.back());
  std::vector<std::int32_t> next = begins_;
  VisitCorners(object, [this, &next](std::int32_t polygon, std::int32_t point) {
    polygons_[next[point]++] = polygon;
  });
}

Vector MeshNormals::AtCorner(std::int32_t polygon, std::int32_t point) const {
  const Vector own = OfPolygon(polygon);
  if (begins_.empty()) return own;
  Vector sum;
  for (std::int32_t i = begins_[point]; i < begins_[point + 1]; ++i) {
    const Vector& normal = normals_[polygons_[i]];
    // `normal` is not of unit length, so the limit is scaled instead.
    if (Dot(own, normal) >= sharpest_ * Length(normal)) sum += normal;
  }
  return Normalized(sum);
}

}  // namespace host
