// The record in which the mesh builders work, and the step that turns it into a ModelMesh. Plain
// values; safe on any thread.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

// In the builder's own unit and frame, in which the cross product of a face's first two edges
// points outwards.
struct PolyMesh {
  // A face whose last two indices are equal is a triangle.
  using Face = std::array<std::int32_t, 4>;

  std::vector<Vector3D> points;
  std::vector<Face> faces;

  std::int32_t NextIndex() const { return static_cast<std::int32_t>(points.size()); }
};

void AppendPolyMesh(const PolyMesh& added, PolyMesh& polys);

// The mesh scaled into metres, with z turned round. Faces keep their order and stay outward.
ModelMesh FinishProceduralMesh(const PolyMesh& polys, double scale);

}  // namespace kavel
