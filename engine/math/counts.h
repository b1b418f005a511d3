// Saturating conversion and multiplication for int32 counts.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace kavel {

// Rounds half up. Returns 0 for negative values and NaN, and saturates at the int32 maximum.
inline std::int32_t NearestCount(double figure) {
  constexpr std::int32_t kMost = std::numeric_limits<std::int32_t>::max();
  if (!(figure > 0)) return 0;
  return figure < kMost ? static_cast<std::int32_t>(std::round(figure)) : kMost;
}

// Returns a * b, treating factors below 1 as 1 and saturating at the int32 maximum.
inline std::int32_t CountProduct(std::int32_t a, std::int32_t b) {
  const std::int64_t product = std::int64_t{std::max(a, 1)} * std::int64_t{std::max(b, 1)};
  return static_cast<std::int32_t>(
      std::min<std::int64_t>(product, std::numeric_limits<std::int32_t>::max()));
}

}  // namespace kavel
