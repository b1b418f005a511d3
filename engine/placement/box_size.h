// Box sizing for the custom frame around a projector body. Plain values; thread-safe.
#pragma once

#include "engine/math/vector3d.h"

namespace kavel {

inline Vector3D ScaleTriple(const Vector3D& size, double factor) {
  return size * factor;
}

// Scales `target` per axis by `other` / `reference`, to no less than `minimum`. A non-positive side
// starts at 1.2 times its reference; a side without a reference is not scaled.
Vector3D GrowBoxToMinimum(const Vector3D& reference, const Vector3D& other, const Vector3D& target,
                          double minimum);

}  // namespace kavel
