// Whole numbers that count something and may come as decimals or grow too large for an int32.
#pragma once

#include <algorithm>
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

// a * b, where less than 1 counts as 1; the largest int32 for a larger product.
inline std::int32_t CountProduct(std::int32_t a, std::int32_t b) {
  const std::int64_t product = std::int64_t{std::max(a, 1)} * std::int64_t{std::max(b, 1)};
  return static_cast<std::int32_t>(
      std::min<std::int64_t>(product, std::numeric_limits<std::int32_t>::max()));
}

}  // namespace kavel
