// The mesh of a projector's beam: an open box from a small rectangle near the lens, the slide, to
// the corners of the projected picture. Thread-safe.
#pragma once

#include <array>
#include <cstdint>

#include "engine/geometry/model_mesh.h"
#include "engine/math/vector3d.h"

namespace kavel {

// Lengths are in the object's unit. Points are relative to the lens: along the beam, right, up.
struct OpenBoxParams {
  double width = 0;  // slide size
  double height = 0;
  double depth = 0;   // from the lens to the slide
  double shiftX = 0;  // offset of the slide's centre across the beam
  double shiftY = 0;
  bool slide = true;                // adds the slide as a face
  bool cornersEnabled = true;       // if false, the corners are ignored
  std::array<Vector3D, 4> corners;  // picture corners
  double cornerScale = 1;           // slide scale when the corners are used; 0.001 to 1000
};

struct OpenBoxBuildResult {
  ModelMesh mesh;
  std::int32_t slideFace = -1;
  bool cornerMode = false;
};

// The walls extend to the corners if all four are given; otherwise the box is a flared shell around
// the slide. Returns an empty mesh if the slide has no size or any value is not finite.
OpenBoxBuildResult BuildOpenBoxGeometry(const OpenBoxParams& params);

}  // namespace kavel
