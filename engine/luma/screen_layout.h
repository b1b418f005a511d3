// Where the luma map's legend and the lux meter's readout go in a view. Pixels, y down. Plain
// values; thread-safe.
#pragma once

#include <span>
#include <vector>

#include "engine/display/screen_box.h"

namespace kavel {

struct LegendGeometry {
  ScreenBox corner_range;  // in which the top left corner may lie
  ScreenBox box;
  ScreenBox panel;  // the box with a margin before its title and its scale
  ScreenBox bar;    // the colour scale
  ScreenBox grip;   // where a drag resizes the legend
};

// `place` is the position in the corner range, from (0, 0) to (1, 1).
LegendGeometry LayOutLegend(const ScreenBox& view, const Point2& place, double scale);

// The corner that a readout hangs from: the bottom left of `point` and the `obstacle` that stands
// there, but not far from the point.
Point2 ReadoutAnchor(const Point2& point, std::span<const Point2> obstacle);

// A panel of that size below and left of the anchor, pushed into the view.
ScreenBox PlaceReadout(const ScreenBox& view, const Point2& anchor, const Point2& size);

// The panel with rounded corners, clockwise from the top of its left edge.
std::vector<Point2> ReadoutOutline(const ScreenBox& panel);

}  // namespace kavel
