// Validity checks for numbers from untrusted input.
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

// Returns true if `x` is finite and positive.
inline bool IsLength(double x) {
  return std::isfinite(x) && x > 0;
}

}  // namespace kavel
