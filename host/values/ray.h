// A half-line. Distances along it are multiples of the direction, which need not have length 1.
#pragma once

#include "host/values/vector.h"

namespace host {

struct Ray {
  Vector origin;
  Vector direction;

  Vector At(double distance) const { return origin + direction * distance; }
};

// The distance to the plane through `point`; infinite or NaN when the ray is parallel to it.
inline double DistanceToPlane(const Ray& ray, const Vector& point, const Vector& normal) {
  return Dot(point - ray.origin, normal) / Dot(ray.direction, normal);
}

}  // namespace host
