// A half-line. Distances along it are multiples of the direction, which need not have length 1.
#pragma once

#include "host/values/vector.h"

namespace host {

struct Ray {
  Vector origin;
  Vector direction;

  Vector At(double distance) const { return origin + direction * distance; }
};

}  // namespace host
