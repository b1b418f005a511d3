// A mesh as the host's polygon objects take it: a left-handed frame, every face with four corners.
// Plain values; safe on any thread.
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
  std::vector<Vector3D> Uvw;                          // one a point or none

  friend bool operator==(const MeshArrays&, const MeshArrays&) = default;
};

// Turns z round, and the corners of every face with it, so that faces keep their outer side. A
// scale of 100 makes centimetres of the mesh's metres.
MeshArrays MeshToHostArrays(const ModelMesh& mesh, double scale);

}  // namespace kavel
