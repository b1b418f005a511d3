// The throw ratios (distance / image width) that a lens reaches from one end of its zoom to the
// other. Plain values; safe on any thread.
#pragma once

#include <algorithm>

namespace kavel {

struct RatioSpan {
  double low = 0;
  double high = 0;

  friend bool operator==(const RatioSpan&, const RatioSpan&) = default;
};

// Two throw ratios in ascending order, neither under 0.01 whatever is given.
inline RatioSpan OrderedRatioSpan(double a, double b) {
  const double low = std::max(0.01, std::min(a, b));
  return {low, std::max({low, a, b})};
}

}  // namespace kavel
