// Regions shared by the placement tests.
#pragma once

#include "engine/placement/shift_region.h"

namespace kavel {

// A square around the lens axis. With the default size, a picture of width 1 can move 0.5 each way.
inline ShiftRegion SquareRegion(double half = 1) {
  return {.polygon = {{-half, -half}, {half, -half}, {half, half}, {-half, half}},
          .width = 1,
          .aspect = 1};
}

// A 2 x 2 square without its upper right quarter.
inline ShiftRegion LRegion() {
  return {
      .polygon = {{-1, -1}, {1, -1}, {1, 0}, {0, 0}, {0, 1}, {-1, 1}}, .width = 0.5, .aspect = 1};
}

}  // namespace kavel
