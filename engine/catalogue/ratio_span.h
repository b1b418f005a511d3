// The range of throw ratios (distance / image width) covered by a lens's zoom. Plain values;
// thread-safe.
#pragma once

#include <algorithm>

namespace kavel {

struct RatioSpan {
  double low = 0;
  double high = 0;

  friend bool operator==(const RatioSpan&, const RatioSpan&) = default;
};

// Sorts two throw ratios and clamps both to at least 0.01.
inline RatioSpan OrderedRatioSpan(double a, double b) {
  const double low = std::max(0.01, std::min(a, b));
  return {low, std::max({low, a, b})};
}

}  // namespace kavel
