// The procedural body and lens of a projector: keeps their sizes sane and places the lens on the
// body. Metres and degrees. The lens face of the body lies at z = 0, the body behind it, and the
// light leaves towards +z; y is up. Pure functions; safe on any thread.
#pragma once

#include "engine/math/vector3d.h"
#include "engine/presets/procedural_preset.h"

namespace kavel {

struct ProceduralBody {
  double width = 0.8;
  double height = 0.4;
  double depth = 1.1;
  double offsetX = 0;  // from the face's middle to the lens's, right and up seen from the front
  double offsetY = 0;
};

// The body that a preset describes.
ProceduralBody BodyOfPreset(const ProceduralPreset& preset);

// Brings every size into the range that a mesh can be built from; one that is no number takes the
// lowest value.
void ClampBodyAndLens(ProceduralBody& body, ProceduralLensGeometry& lens);

// Makes the lens small enough for the body's face and moves it onto that face.
void FitLensToBody(ProceduralBody& body, ProceduralLensGeometry& lens);

struct LensFrame {
  double cx = 0;  // the lens's centre on the face
  double cy = 0;
  double roll_rad = 0;
  double l1_eff = 0;     // how far the lens stands out in front of the face
  Vector3D lens_exit;    // where the light leaves
  Vector3D proj_dir;     // unit direction of the light
  Vector3D lens_origin;  // where the lens's mesh is placed, and its axes
  Vector3D lens_axis_x = {1, 0, 0};
  Vector3D lens_axis_y = {0, 1, 0};
  Vector3D lens_axis_z = {0, 0, 1};
};

LensFrame ComputeLensExit(const ProceduralBody& body, const ProceduralLensGeometry& lens);

}  // namespace kavel
