/*
 * Maps throw ratios to pixel columns and back on a logarithmic scale, and labels the ticks of a
 * graduation. The constructor fixes the limits, the logarithmic span and the usable length that
 * both directions share.
 */
#include "engine/display/tr_axis.h"

#include <algorithm>
#include <cmath>

#include "engine/display/numbers.h"

namespace kavel {
namespace {

// Finite for every argument, also for NaN.
double LogOf(double ratio) {
  return std::log(std::fmin(std::fmax(ratio, 1e-6), 1e300));
}

}  // namespace

TrAxis::TrAxis(double lowest, double highest, int width)
    : lowest_(lowest),
      highest_(highest),
      log_lowest_(LogOf(lowest)),
      log_span_(LogOf(std::fmax(highest, 1.0001 * lowest)) - log_lowest_),
      length_(std::max(1, width - 2 * kMargin)) {
  // Equal clamped ends, such as 0 and 0, leave no span, and ColumnOf divides by it.
  if (log_span_ <= 0) log_span_ = 0.001;
}

int TrAxis::ColumnOf(double ratio) const {
  const double fraction = std::clamp((LogOf(ratio) - log_lowest_) / log_span_, 0.0, 1.0);
  // From 1 to 4 at width 220, the ratio 2 lies halfway: 10 + 0.5 * 200 = 110.
  return static_cast<int>(kMargin + fraction * length_);
}

double TrAxis::RatioAt(int column) const {
  const double fraction = std::clamp(static_cast<double>(column - kMargin) / length_, 0.0, 1.0);
  // The exponential can round to just outside the ends.
  return Clamped(std::exp(log_lowest_ + log_span_ * fraction));
}

double TrAxis::Clamped(double ratio) const {
  return ratio < lowest_ ? lowest_ : std::min(ratio, highest_);
}

Graduation TrScaleGraduation(double lo, double hi) {
  Graduation graduation = {ScaleTicks(lo, hi), {}};
  const AxisTicks& axis = graduation.axis;
  const NumberStyle style = axis.step > 0 ? kGivenDecimals : kTwoDigits;
  for (std::size_t i = 0; i < axis.ticks.size(); ++i) {
    const bool is_end = i == 0 || i + 1 == axis.ticks.size();
    graduation.labels.push_back(FormatNumber(style, axis.decimals + is_end, is_end, axis.ticks[i]));
  }
  return graduation;
}

}  // namespace kavel
