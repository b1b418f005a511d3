// Numbers from outside: whether one can reckon with them.
#pragma once

#include <cmath>

#include "engine/math/vector3d.h"

namespace kavel {

inline bool IsFinite(const Point2& p) {
  return std::isfinite(p.x) && std::isfinite(p.y);
}

inline double FiniteOrZero(double x) {
  return std::isfinite(x) ? x : 0;
}

// Finite and above 0.
inline bool IsLength(double x) {
  return std::isfinite(x) && x > 0;
}

}  // namespace kavel
