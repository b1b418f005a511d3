/*
 * Finds the bounding box by starting both corners at the first vertex and widening them, so no
 * artificial start value can end up in the result.
 */
#include "engine/geometry/model_mesh.h"

#include <algorithm>

namespace kavel {

ModelExtents ComputeModelExtents(const ModelMesh& mesh) {
  if (mesh.vertices.empty()) return {};
  ModelExtents extents{true, mesh.vertices[0], mesh.vertices[0]};
  for (const ModelMesh::Point& vertex : mesh.vertices) {
    for (int axis = 0; axis < 3; ++axis) {
      extents.min[axis] = std::min(extents.min[axis], vertex[axis]);
      extents.max[axis] = std::max(extents.max[axis], vertex[axis]);
    }
  }
  return extents;
}

}  // namespace kavel
