// Where the ticks of a scale go, and how many decimals their labels need. Safe on any thread.
#pragma once

#include <cstdint>
#include <vector>

namespace kavel {

struct AxisTicks {
  std::vector<double> ticks;  // ascending
  double step = 0;            // 0 on a logarithmic scale
  std::int32_t decimals = 0;
};

// The following two have no ticks unless 0 < lo < hi.
// 1, 2, 3, 5 and 7 times each power of ten from `lo` to `hi`.
std::vector<double> LogAxisTicks(double lo, double hi);
// About eight even steps of a round size, away from both ends.
AxisTicks LinearAxisTicks(double lo, double hi);

// Both ends, with even steps between them where `hi` is at most three times `lo` and logarithmic
// ones elsewhere. An end that falls on a logarithmic tick is there twice.
AxisTicks ScaleTicks(double lo, double hi);

}  // namespace kavel
