// A mesh in the layout of the host's polygon objects: left-handed, with four indices per face.
// Plain values; thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

struct MeshArrays {
  std::vector<Vector3D> Points;
  std::vector<std::array<std::int32_t, 4>> Polygons;  // a triangle repeats its last corner
  std::vector<Vector3D> Uvw;                          // one per point, or empty

  friend bool operator==(const MeshArrays&, const MeshArrays&) = default;
};

// Negates z and reverses the winding, so that faces still point outwards. A scale of 100 converts
// the mesh's metres to centimetres.
MeshArrays MeshToHostArrays(const ModelMesh& mesh, double scale);

}  // namespace kavel
