/*
 * Computes where the legend and the readout panel go on the screen, with y running downwards. For
 * a readout, ReadoutAnchor finds a spot clear of an obstacle, PlaceReadout fits a panel of a given
 * size near such a spot, and ReadoutOutline rounds a panel's corners. All of them are pure
 * functions of their arguments.
 */
#include "engine/luma/screen_layout.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace kavel {

LegendGeometry LayOutLegend(const ScreenBox& view, const Point2& place, double scale) {
  constexpr double kTitleHeight = 24;
  const double bar_width = 14 * scale;
  // The limits apply before scaling: a view 300 high gives 105 * scale, and a very low one still
  // gets 60 * scale.
  const double bar_height = std::clamp(0.35 * (view.y1 - view.y0), 60.0, 160.0) * scale;
  const double width = std::max(112.0, 70 + bar_width);
  // The title's 24 above the bar plus 8 below it.
  const double height = bar_height + 32;

  ScreenBox range = {.x0 = view.x0 + 18, .y0 = view.y0 + 12};
  // In a view too small for the legend the range shrinks to a point instead of turning inside out.
  // In a view from 0 to 800 at scale 1 it runs from 18 to 670, and place.x = 0.5 gives x = 344.
  range.x1 = std::max(view.x1 - 18 - width, range.x0);
  range.y1 = std::max(view.y1 - 20 - height, range.y0);
  const double x = range.x0 + (range.x1 - range.x0) * place.x;
  const double y = range.y0 + (range.y1 - range.y0) * place.y;
  const ScreenBox box = {x, y, x + width, y + height};
  return {.corner_range = range,
          .box = box,
          .panel = {x - 6, y - 4, box.x1, box.y1},
          .bar = {x, y + kTitleHeight, x + bar_width, y + kTitleHeight + bar_height},
          .grip = {box.x1 - 10, box.y1 - 10, box.x1 + 2, box.y1 + 2}};
}

Point2 ReadoutAnchor(const Point2& point, std::span<const Point2> obstacle) {
  constexpr double kFarthest = 140;
  Point2 anchor = point;
  // Moves to the lower left corner of the box around the point and the obstacle. The limit below
  // then holds it within 140 of the point on each axis: for a point at x = 500 and an obstacle
  // reaching 300, the anchor is at 360.
  for (const Point2& p : obstacle) anchor = {std::min(anchor.x, p.x), std::max(anchor.y, p.y)};
  return {std::max(anchor.x, point.x - kFarthest), std::min(anchor.y, point.y + kFarthest)};
}

ScreenBox PlaceReadout(const ScreenBox& view, const Point2& anchor, const Point2& size) {
  constexpr double kGap = 30;
  // With the view's edge as the first argument, a NaN anchor ends up there.
  const double left = std::max(view.x0, std::min(anchor.x - kGap - size.x, view.x1 - size.x));
  const double top = std::max(view.y0, std::min(anchor.y + kGap, view.y1 - size.y));
  return {left, top, left + size.x, top + size.y};
}

std::vector<Point2> ReadoutOutline(const ScreenBox& panel) {
  constexpr int kStepsPerCorner = 4;
  const auto [left, top, right, bottom] = panel;
  // Half of the shorter side is the limit, so that opposite corners do not overlap: a panel of 100
  // by 8 gets a radius of 4.
  const double radius = std::min({6.0, (right - left) / 2, (bottom - top) / 2});
  if (radius <= 0) return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};

  const Point2 centres[] = {{left + radius, top + radius},
                            {right - radius, top + radius},
                            {right - radius, bottom - radius},
                            {left + radius, bottom - radius}};
  std::vector<Point2> outline;
  for (int corner = 0; corner < 4; ++corner) {
    for (int step = 0; step <= kStepsPerCorner; ++step) {
      // Each corner sweeps a quarter turn in steps of 22.5 degrees, starting where the previous
      // one ended. The 20 points run clockwise on the screen from the left edge.
      const double angle = (corner + double(step) / kStepsPerCorner) * std::numbers::pi / 2;
      outline.push_back({centres[corner].x - radius * std::cos(angle),
                         centres[corner].y - radius * std::sin(angle)});
    }
  }
  return outline;
}

}  // namespace kavel
