/*
 * Places tick marks on a scale, in even round steps for a narrow range and by decades for a wide
 * one. ScaleTicks picks between the two and then adds the exact ends.
 */
#include "engine/display/scale_ticks.h"

#include <algorithm>
#include <cmath>

namespace kavel {
namespace {

// Also false for NaN. The logarithms and the step division below rely on this check.
bool IsRange(double lo, double hi) {
  return lo > 0 && lo < hi && std::isfinite(hi);
}

std::int32_t DecimalsOfStep(double step) {
  // The small deduction absorbs rounding noise: a step of 0.01 must give 2 decimals even if its
  // logarithm comes out slightly beyond -2.
  return std::max(1, static_cast<std::int32_t>(std::ceil(-std::log10(step) - 0.000001)));
}

// Rounds up to 1, 2, 5 or 10 times a power of ten.
double RoundStep(double raw) {
  const double power = std::pow(10, std::floor(std::log10(raw)));
  const double r = raw / power;
  return power * (r <= 1 ? 1 : r <= 2 ? 2 : r <= 5 ? 5 : 10);
}

}  // namespace

std::vector<double> LogAxisTicks(double lo, double hi) {
  std::vector<double> ticks;
  if (!IsRange(lo, hi)) return ticks;
  const int first = static_cast<int>(std::floor(std::log10(lo)));
  const int last = static_cast<int>(std::ceil(std::log10(hi)));
  for (int decade = first; decade <= last; ++decade) {
    for (const int multiple : {1, 2, 3, 5, 7}) {
      const double tick = multiple * std::pow(10, decade);
      // The 0.1 % tolerance keeps a tick that equals an end but was computed slightly outside it.
      if (tick >= 0.999 * lo && tick <= 1.001 * hi) ticks.push_back(tick);
    }
  }
  return ticks;
}

AxisTicks LinearAxisTicks(double lo, double hi) {
  AxisTicks axis;
  if (!IsRange(lo, hi)) return axis;
  // From 2 to 5 the raw step 0.375 becomes 0.5, giving ticks from 2.5 to 4.5; 2 and 5 themselves
  // are too close to the ends.
  axis.step = RoundStep((hi - lo) / 8);
  axis.decimals = DecimalsOfStep(axis.step);
  // At most nine ticks fit. A counted loop terminates even if the step is negligible next to `lo`.
  const double first = std::ceil(lo / axis.step);
  for (int i = 0; i < 10; ++i) {
    const double tick = (first + i) * axis.step;
    if (tick > lo + 0.05 * axis.step && tick < hi - 0.05 * axis.step) axis.ticks.push_back(tick);
  }
  return axis;
}

AxisTicks ScaleTicks(double lo, double hi) {
  AxisTicks axis;
  if (hi <= 3 * lo) {
    axis = LinearAxisTicks(lo, hi);
  } else {
    axis.ticks = LogAxisTicks(lo, hi);
  }
  // Added even when the range is invalid, in which case they are the only ticks.
  axis.ticks.push_back(lo);
  axis.ticks.push_back(hi);
  std::sort(axis.ticks.begin(), axis.ticks.end());
  return axis;
}

}  // namespace kavel
