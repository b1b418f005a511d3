// The body, lens and lens exit of a procedural projector. The length unit depends on the context; z
// follows the host's convention.
#pragma once

#include "engine/math/vector3d.h"
#include "engine/presets/procedural_preset.h"

namespace kavel {

struct BodyPreset {
  double Width = 0;
  double Height = 0;
  double Depth = 0;
  double LensOffsetX = 0;  // lens centre on the front face
  double LensOffsetY = 0;

  friend bool operator==(const BodyPreset&, const BodyPreset&) = default;
};

struct LensPreset {
  LensShape Type = kLensStraight;
  double Diameter = 0;
  double L1 = 0;
  double L2 = 0;
  double L3 = 0;
  double RotationDeg = 0;

  friend bool operator==(const LensPreset&, const LensPreset&) = default;
};

struct LensExitFrame {
  double Cx = 0;  // the lens's centre on the front face
  double Cy = 0;
  double RollRad = 0;
  double L1Eff = 0;  // how far the lens protrudes from the face
  Vector3D LensExit;
  Vector3D ExitDir;  // dimensionless direction

  friend bool operator==(const LensExitFrame&, const LensExitFrame&) = default;
};

}  // namespace kavel
