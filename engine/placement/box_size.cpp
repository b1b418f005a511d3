/*
 * Rescales a box separately on each axis, by the ratio between two sizes, with a lower bound.
 */
#include "engine/placement/box_size.h"

#include <algorithm>

namespace kavel {
namespace {

double GrowSide(double reference, double other, double target, double minimum) {
  if (!(reference > 0)) return target;
  // With reference 2, other 3 and no target, the start is 2.4 and the result 3.6, unless `minimum`
  // is larger.
  const double start = target > 0 ? target : 1.2 * reference;
  return std::max(minimum, start / reference * other);
}

}  // namespace

Vector3D GrowBoxToMinimum(const Vector3D& reference, const Vector3D& other, const Vector3D& target,
                          double minimum) {
  return {GrowSide(reference.x, other.x, target.x, minimum),
          GrowSide(reference.y, other.y, target.y, minimum),
          GrowSide(reference.z, other.z, target.z, minimum)};
}

}  // namespace kavel
