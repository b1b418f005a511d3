// Sizes of boxes, as the custom frame around a projector's body needs them. Plain values; safe on
// any thread.
#pragma once

#include "engine/math/vector3d.h"

namespace kavel {

inline Vector3D ScaleTriple(const Vector3D& size, double factor) {
  return size * factor;
}

// `target` scaled as its contents grew from `reference` to `other`, never below `minimum`. A side
// that is not positive starts at 1.2 times its reference; without a reference it stays.
Vector3D GrowBoxToMinimum(const Vector3D& reference, const Vector3D& other, const Vector3D& target,
                          double minimum);

}  // namespace kavel
