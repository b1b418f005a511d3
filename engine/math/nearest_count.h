// Figures that count something and come as decimals.
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

namespace kavel {

// The nearest whole number, halves upwards; 0 for what is negative or no number, the largest one
// for what is too large.
inline std::int32_t NearestCount(double figure) {
  constexpr std::int32_t kMost = std::numeric_limits<std::int32_t>::max();
  if (!(figure > 0)) return 0;
  return figure < kMost ? static_cast<std::int32_t>(std::round(figure)) : kMost;
}

}  // namespace kavel
