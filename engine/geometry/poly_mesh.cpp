/*
 * Joins working meshes and converts the result to a ModelMesh, keeping points and faces in order
 * so that indices held by callers stay valid.
 */
#include "engine/geometry/poly_mesh.h"

#include <algorithm>

namespace kavel {

void AppendPolyMesh(const PolyMesh& added, PolyMesh& polys) {
  // Must be read before the points are inserted, since it is the shift for the added indices.
  const std::int32_t first = polys.NextIndex();
  polys.points.insert(polys.points.end(), added.points.begin(), added.points.end());
  for (PolyMesh::Face face : added.faces) {
    for (std::int32_t& index : face) index += first;
    polys.faces.push_back(face);
  }
}

ModelMesh FinishProceduralMesh(const PolyMesh& polys, double scale) {
  ModelMesh mesh;
  mesh.vertices.resize(polys.points.size());
  std::ranges::transform(polys.points, mesh.vertices.begin(), [scale](const Vector3D& p) {
    return ModelMesh::Point{scale * p.x, scale * p.y, -scale * p.z};
  });
  // Mirroring turns faces inside out; reversing the winding restores them.
  mesh.faces.resize(polys.faces.size());
  std::ranges::transform(polys.faces, mesh.faces.begin(), [](const PolyMesh::Face& face) {
    const auto& [a, b, c, d] = face;
    // The first corner stays in place: 0, 1, 2, 3 becomes 0, 3, 2, 1, and a triangle's repeated
    // index becomes -1.
    return c == d ? ModelMesh::Face{a, c, b, -1} : ModelMesh::Face{a, d, c, b};
  });
  return mesh;
}

}  // namespace kavel
