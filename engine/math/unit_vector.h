// Normalises vectors that may be near zero, infinite or NaN.
#pragma once

#include <optional>

#include "engine/math/vector3d.h"

namespace kavel {

// Returns nullopt if the length of `v` is below `least` (which must be positive) or not finite.
inline std::optional<Vector3D> UnitVector(const Vector3D& v, double least) {
  const double length = Length(v);
  if (!(length >= least && std::isfinite(length))) return std::nullopt;
  return Vector3D{v.x / length, v.y / length, v.z / length};
}

}  // namespace kavel
