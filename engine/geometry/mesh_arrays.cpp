/*
 * Converts a mesh to the host's arrays by scaling and mirroring its points and reordering each
 * face.
 */
#include "engine/geometry/mesh_arrays.h"

namespace kavel {

MeshArrays MeshToHostArrays(const ModelMesh& mesh, double scale) {
  MeshArrays arrays;
  arrays.Points.reserve(mesh.vertices.size());
  for (const auto& [x, y, z] : mesh.vertices) {
    arrays.Points.push_back({x * scale, y * scale, -z * scale});
  }
  arrays.Polygons.reserve(mesh.faces.size());
  for (const auto& [a, b, c, d] : mesh.faces) {
    arrays.Polygons.push_back(d < 0 ? std::array{a, c, b, b} : std::array{a, d, c, b});
  }
  // Texture coordinates that do not match the vertices one to one are dropped, leaving Uvw empty.
  if (mesh.uvs.size() == mesh.vertices.size()) {
    arrays.Uvw.reserve(mesh.uvs.size());
    for (const auto& [u, v] : mesh.uvs) arrays.Uvw.push_back({u, v, 0});
  }
  return arrays;
}

}  // namespace kavel
