// Computes the up vector for an aim that may pass close to the vertical. A small state, owned by
// the caller, keeps the picture from spinning there. Right-handed, Z up. Thread-safe.
#pragma once

#include "engine/math/vector3d.h"

namespace kavel {

// Initially all zero. When restoring it from storage, set `valid` if the squared length of `edge`
// exceeds 0.25.
struct AimState {
  Vector3D edge = {};     // the remembered right vector of the picture, horizontal
  bool inverted = false;  // the aim has passed over the vertical: the picture is upside down
  double sweep = 0;       // radians by which the natural right vector has turned from `edge`
  bool valid = false;

  friend bool operator==(const AimState&, const AimState&) = default;
};

// Returns the unit up vector for an aim along `direction`. Away from the vertical it keeps the
// picture level; within 20 degrees of the vertical it keeps the remembered right vector; between 20
// and 40 degrees it blends the two. Returns (0, 0, 1) for a zero direction.
Vector3D ResolveAimUp(const Vector3D& direction, AimState& state);

// Whether ResolveAimUp keeps the picture level for that aim.
bool IsLevelAim(const Vector3D& direction);

}  // namespace kavel
