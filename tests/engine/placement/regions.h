// Regions that several tests of the placement share.
#pragma once

#include "engine/placement/shift_region.h"

namespace kavel {

// A square around the lens axis. A picture of width 1 may move 0.5 each way in the default one.
inline ShiftRegion SquareRegion(double half = 1) {
  return {.polygon = {{-half, -half}, {half, -half}, {half, half}, {-half, half}},
          .width = 1,
          .aspect = 1};
}

// A square of two whose upper right quarter is missing.
inline ShiftRegion LRegion() {
  return {
      .polygon = {{-1, -1}, {1, -1}, {1, 0}, {0, 0}, {0, 1}, {-1, 1}}, .width = 0.5, .aspect = 1};
}

}  // namespace kavel
