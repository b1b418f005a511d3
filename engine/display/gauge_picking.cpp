/*
 * Turns a pointer position on the gauge into a bar or a ratio. Hit tests and snapping first swap
 * coordinates into gauge axes, so one set of comparisons serves both orientations. GaugeRatioAt
 * reads the bars' box directly instead, because the ratio on a vertical gauge rises towards
 * smaller y.
 */
#include "engine/display/gauge_picking.h"

#include <cmath>
#include <limits>

#include "engine/math/unit_range.h"
#include "engine/optics/gauge.h"

namespace kavel {
namespace {

constexpr double kSnapPixels = 6;

}  // namespace

ScreenBox InGaugeAxes(const TrGaugeCache& gauge, const ScreenBox& box) {
  return gauge.horizontal ? box : ScreenBox{box.y0, box.x0, box.y1, box.x1};
}

const TrGaugeSlot* GaugeWindowAt(const TrGaugeCache& gauge, Point2 point) {
  if (!gauge.valid) return nullptr;
  const Point2 pointer = InGaugeAxes(gauge, point);
  const TrGaugeSlot* nearest = nullptr;
  double least = std::numeric_limits<double>::infinity();
  for (const TrGaugeSlot& slot : gauge.slots) {
    const ScreenBox bar = InGaugeAxes(gauge, slot.box);
    // A fixed ratio gets a wider margin along the axis, as its bar offers little length to hit.
    const double margin = slot.fixed_ratio ? 5 : 1;
    if (pointer.x < bar.x0 - margin || pointer.x > bar.x1 + margin) continue;
    const double distance = std::abs(pointer.y - bar.Centre().y);
    // With a thickness of 4, a bar 4 pixels high is hit up to 4 pixels from its centre line.
    if (distance <= (bar.y1 - bar.y0 + gauge.thickness) / 2 && distance <= least) {
      least = distance;
      nearest = &slot;
    }
  }
  return nearest;
}

// Equal distances multiply the ratio equally: halfway along an axis from 1 to 4 lies 1 * 4^0.5 =
// 2. The floor of 1e-6 keeps the division and the power defined.
double GaugeRatioAt(const TrGaugeCache& gauge, double position) {
  const double start = gauge.horizontal ? gauge.bars.x0 : gauge.bars.y1;
  const double length = (gauge.horizontal ? gauge.bars.x1 : gauge.bars.y0) - start;
  const double share = std::abs(length) > 1e-6 ? ClampToUnit((position - start) / length) : 0;
  const double low = std::fmax(gauge.axis_min, 1e-6);
  const double high = std::fmax(gauge.axis_max, 1e-6);
  // The ends are exact: a ratio that rounding takes past them is covered by no lens.
  return share == 1 ? high : low * std::pow(high / low, share);
}

double SnapGaugeRatio(const TrGaugeCache& gauge, double ratio) {
  const ScreenBox bars = InGaugeAxes(gauge, gauge.bars);
  return SnapToFixedLensRatio(gauge.windows, ratio,
                              {gauge.axis_min, gauge.axis_max, bars.x1 - bars.x0}, kSnapPixels);
}

}  // namespace kavel
