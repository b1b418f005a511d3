/*
 * Divides vectors by a scalar or by their own length, component by component, and throws rather
 * than divide by zero.
 */
#include "engine/math/vector3d.h"

#include <stdexcept>

namespace kavel {

Vector3D Vector3D::Divide(const Vector3D& v, double s) {
  if (s == 0) throw std::invalid_argument("Vector3D: division by zero");
  return {v.x / s, v.y / s, v.z / s};
}

Vector3D Vector3D::Normalized(const Vector3D& v) {
  const double squared = SquaredLength(v);
  // Components near 1e-170 square to 0 by underflow, so such a nonzero vector throws too.
  if (squared == 0) throw std::invalid_argument("Vector3D: cannot normalize zero vector");
  const double length = std::sqrt(squared);
  return {v.x / length, v.y / length, v.z / length};
}

}  // namespace kavel
