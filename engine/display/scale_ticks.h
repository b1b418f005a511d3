// Tick positions for a scale, and the number of decimals that their labels need. Thread-safe.
#pragma once

#include <cstdint>
#include <vector>

namespace kavel {

struct AxisTicks {
  std::vector<double> ticks;  // ascending
  double step = 0;            // 0 on a logarithmic scale
  std::int32_t decimals = 0;
};

// The next two functions return no ticks unless 0 < lo < hi.
//
// Returns 1, 2, 3, 5 and 7 times each power of ten from `lo` to `hi`.
std::vector<double> LogAxisTicks(double lo, double hi);
// Returns about eight evenly spaced round values, keeping clear of both ends.
AxisTicks LinearAxisTicks(double lo, double hi);

// Returns both ends plus linear ticks if `hi` is at most 3 * `lo`, else logarithmic ticks. An end
// that coincides with a logarithmic tick appears twice.
AxisTicks ScaleTicks(double lo, double hi);

}  // namespace kavel
