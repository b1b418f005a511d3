// The up vector of an aim that may pass close to the vertical. A small remembered state keeps the
// picture from spinning there. Right-handed, Z up. Safe on any thread; the state is the caller's.
#pragma once

#include "engine/math/vector3d.h"

namespace kavel {

// Starts all zero. A caller that restores it from storage sets `valid` when the squared length of
// `edge` is above 0.25.
struct AimState {
  Vector3D edge = {};     // the remembered right vector of the picture, horizontal
  bool inverted = false;  // the aim has passed over the vertical: the picture is upside down
  double sweep = 0;       // radians by which the natural right vector has turned from `edge`
  bool valid = false;

  friend bool operator==(const AimState&, const AimState&) = default;
};

// The unit up vector for an aim along `direction`. Away from the vertical it keeps the picture
// level; within 20 degrees of the vertical it keeps the remembered right vector; between 20 and
// 40 degrees it blends from one to the other. (0, 0, 1) for a direction without a length.
Vector3D ResolveAimUp(const Vector3D& direction, AimState& state);

}  // namespace kavel
