// The mesh builders' working format, and its conversion to a ModelMesh. Plain values; thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

// Uses the builder's own unit and frame. The cross product of a face's first two edges points
// outwards.
struct PolyMesh {
  // A face whose last two indices are equal is a triangle.
  using Face = std::array<std::int32_t, 4>;

  std::vector<Vector3D> points;
  std::vector<Face> faces;

  std::int32_t NextIndex() const { return static_cast<std::int32_t>(points.size()); }
};

void AppendPolyMesh(const PolyMesh& added, PolyMesh& polys);

// Scales the mesh to metres and negates z. Faces keep their order and still point outwards.
ModelMesh FinishProceduralMesh(const PolyMesh& polys, double scale);

}  // namespace kavel
