// Clamps the sizes of a procedural body and lens, and places the lens on the body. Units are metres
// and degrees. The body's lens face is at z = 0 with the body behind it; light exits towards +z,
// and y is up. Pure functions; thread-safe.
#pragma once

#include "engine/math/vector3d.h"
#include "engine/presets/procedural_preset.h"

namespace kavel {

struct ProceduralBody {
  double width = 0.8;
  double height = 0.4;
  double depth = 1.1;
  double offsetX = 0;  // lens offset from the face's centre; right and up, seen from the front
  double offsetY = 0;
};

// The body that a preset describes.
ProceduralBody BodyOfPreset(const ProceduralPreset& preset);

// Clamps every size to a range from which a mesh can be built. NaN becomes the minimum.
void ClampBodyAndLens(ProceduralBody& body, ProceduralLensGeometry& lens);

// Shrinks and moves the lens so that it fits on the body's face.
void FitLensToBody(ProceduralBody& body, ProceduralLensGeometry& lens);

struct LensFrame {
  double cx = 0;  // the lens's centre on the face
  double cy = 0;
  double roll_rad = 0;
  double l1_eff = 0;     // how far the lens protrudes from the face
  Vector3D lens_exit;    // where the light exits
  Vector3D proj_dir;     // unit direction of the light
  Vector3D lens_origin;  // position and axes of the lens mesh
  Vector3D lens_axis_x = {1, 0, 0};
  Vector3D lens_axis_y = {0, 1, 0};
  Vector3D lens_axis_z = {0, 0, 1};
};

LensFrame ComputeLensExit(const ProceduralBody& body, const ProceduralLensGeometry& lens);

}  // namespace kavel
