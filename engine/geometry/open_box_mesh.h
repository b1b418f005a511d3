// The mesh of a projector's beam: an open box from a small rectangle near the lens, the slide, to
// the corners of the projected picture. Safe on any thread.
#pragma once

#include <array>
#include <cstdint>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

// Lengths in the object's unit. Points count along the beam, to the right and up, from the lens.
struct OpenBoxParams {
  double width = 0;  // of the slide
  double height = 0;
  double depth = 0;   // from the lens to the slide
  double shiftX = 0;  // of the slide's centre across the beam
  double shiftY = 0;
  bool slide = true;                // adds the slide as a face
  bool cornersEnabled = true;       // false: the corners do not count
  std::array<Vector3D, 4> corners;  // of the picture
  double cornerScale = 1;           // of the slide where the corners count, from 0.001 to 1000
};

struct OpenBoxBuildResult {
  ModelMesh mesh;
  std::int32_t slideFace = -1;
  bool cornerMode = false;
};

// The walls reach the corners when all four are given; without them the box is a flared shell
// around the slide. Empty without a slide size or when a number is not finite.
OpenBoxBuildResult BuildOpenBoxGeometry(const OpenBoxParams& params);

}  // namespace kavel
