// Unit vectors of input that may be too short, too long or not a number to have one.
#pragma once

#include <optional>

#include "engine/math/vector3d.h"

namespace kavel {

// Nothing when `v` is shorter than `least`, which must be above 0, or its length is not finite.
inline std::optional<Vector3D> UnitVector(const Vector3D& v, double least) {
  const double length = Length(v);
  if (!(length >= least && std::isfinite(length))) return std::nullopt;
  return Vector3D{v.x / length, v.y / length, v.z / length};
}

}  // namespace kavel
