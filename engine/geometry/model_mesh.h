// The one mesh record: filled by every builder and by the catalogue's 3D models, turned into
// objects at the host's edge. Metres, right-handed, Y up. Plain values; safe on any thread.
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
  // Counter-clockwise seen from outside; a fourth index below 0 makes a triangle.
  using Face = std::array<std::int32_t, 4>;

  std::vector<Point> vertices;
  std::vector<Uv> uvs;  // one a vertex or none; v grows downwards
  std::vector<Face> faces;
  std::vector<std::int32_t> faceMaterials;  // one a face or none; -1 = no slot
  std::vector<std::string> materialSlotNames;
  bool hasBoxOrigin = false;
  Point boxOrigin = {};
  double boxOriginRotationY = 0;
  bool hasProjectionDirection = false;
  Point projectionDirection = {};
  bool isProcedural = false;
  ProceduralPreset procedural;  // holds when isProcedural is set
};

struct ModelExtents {
  bool valid = false;
  ModelMesh::Point min = {};
  ModelMesh::Point max = {};
};

// The smallest box around the vertices; not valid when there are none.
ModelExtents ComputeModelExtents(const ModelMesh& mesh);

// A projector body as a box whose texture lays its six faces side by side. Sizes in metres;
// an empty mesh when one of them is not finite or not above 0.
ModelMesh BuildBodyMesh(double width, double height, double depth);

}  // namespace kavel
