// The common mesh type: produced by all builders and by the catalogue's 3D models, and converted to
// objects at the host boundary. Metres, right-handed, Y up. Plain values; thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/presets/procedural_preset.h"

namespace kavel {

struct ModelMesh {
  using Point = std::array<double, 3>;
  using Uv = std::array<double, 2>;
  // Counter-clockwise seen from outside. A negative fourth index marks a triangle.
  using Face = std::array<std::int32_t, 4>;

  std::vector<Point> vertices;
  std::vector<Uv> uvs;  // one per vertex, or empty; v increases downwards
  std::vector<Face> faces;
  std::vector<std::int32_t> faceMaterials;  // one per face, or empty; -1 = no slot
  std::vector<std::string> materialSlotNames;
  // A lens's reference points: where its light exits, and a second point along the light's path.
  // Their frame is turned about Y against that of the vertices: forward is +x instead of +z.
  bool hasBoxOrigin = false;
  Point boxOrigin = {};
  double boxOriginRotationY = 0;
  bool hasProjectionDirection = false;
  Point projectionDirection = {};
  bool isProcedural = false;
  ProceduralPreset procedural;  // valid if isProcedural is set
};

struct ModelExtents {
  bool valid = false;
  ModelMesh::Point min = {};
  ModelMesh::Point max = {};
};

// Returns the bounding box; invalid if the mesh has no vertices.
ModelExtents ComputeModelExtents(const ModelMesh& mesh);

}  // namespace kavel
