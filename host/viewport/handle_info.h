// A handle of an object: where it is, and how the pointer can move it.
#pragma once

#include <cstdint>

#include "host/values/matrix.h"

namespace host {

class BaseDraw;

inline constexpr std::int32_t kNoHandle = -1;
// Set in the qualifier of DetectHandle when the call is a click rather than a hover.
inline constexpr std::int32_t QCLICK = 0x400;

enum class HandleConstraint : std::int32_t { kNone = -1, kLinear = 0, kFree = 2, kRadial = 3 };

// In the object's coordinates.
struct HandleInfo {
  Vector position;
  Vector direction;  // of a linear handle; the axis of a radial one
  Vector center;
  double radius = 100;
  HandleConstraint type = HandleConstraint::kNone;

  // Where the pointer at (pointer.x, pointer.y) takes the handle, whose space `matrix` maps to the
  // world: along its line, parallel to the view, or around its circle. Returns `position` when the
  // view cannot tell, such as when it looks along the line.
  Vector CalculateNewPosition(const BaseDraw& view, const Matrix& matrix,
                              const Vector& pointer) const;
};

}  // namespace host
