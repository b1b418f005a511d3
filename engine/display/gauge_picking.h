// What the pointer means on the viewport's throw-ratio gauge. Pixels. Pure functions; thread-safe.
#pragma once

#include "engine/display/gauge_layout.h"

namespace kavel {

// A point or a movement as x along the gauge's axis and y across it. It is its own inverse.
inline Point2 InGaugeAxes(const TrGaugeCache& gauge, Point2 point) {
  return gauge.horizontal ? point : Point2{point.y, point.x};
}
ScreenBox InGaugeAxes(const TrGaugeCache& gauge, const ScreenBox& box);

// The bar at that point; of two equally near ones the later. Null if the layout is not valid.
const TrGaugeSlot* GaugeWindowAt(const TrGaugeCache& gauge, Point2 point);

// The ratio at a position along the axis, held within the axis.
double GaugeRatioAt(const TrGaugeCache& gauge, double position);

// Snaps to a fixed lens within a few pixels, which could not be hit otherwise.
double SnapGaugeRatio(const TrGaugeCache& gauge, double ratio);

}  // namespace kavel
