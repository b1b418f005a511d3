#include "engine/geometry/poly_mesh.h"

namespace kavel {

void AppendPolyMesh(const PolyMesh& added, PolyMesh& polys) {
  const std::int32_t first = polys.NextIndex();
  polys.points.insert(polys.points.end(), added.points.begin(), added.points.end());
  for (PolyMesh::Face face : added.faces) {
    for (std::int32_t& index : face) index += first;
    polys.faces.push_back(face);
  }
}

ModelMesh FinishProceduralMesh(const PolyMesh& polys, double scale) {
  ModelMesh mesh;
  mesh.vertices.reserve(polys.points.size());
  mesh.faces.reserve(polys.faces.size());
  for (const Vector3D& p : polys.points) {
    mesh.vertices.push_back({scale * p.x, scale * p.y, -scale * p.z});
  }
  // Mirroring turns faces inside out; reversing the winding restores them.
  for (const auto& [a, b, c, d] : polys.faces) {
    mesh.faces.push_back(c == d ? ModelMesh::Face{a, c, b, -1} : ModelMesh::Face{a, d, c, b});
  }
  return mesh;
}

}  // namespace kavel
