#include "engine/luma/screen_layout.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace kavel {

LegendGeometry LayOutLegend(const ScreenRect& view, const Point2& place, double scale) {
  constexpr double kTitleHeight = 24;
  const double bar_width = 14 * scale;
  const double bar_height = std::clamp(0.35 * (view.bottom - view.top), 60.0, 160.0) * scale;
  const double width = std::max(112.0, 70 + bar_width);
  const double height = bar_height + 32;

  ScreenRect range = {.left = view.left + 18, .top = view.top + 12};
  range.right = std::max(view.right - 18 - width, range.left);
  range.bottom = std::max(view.bottom - 20 - height, range.top);
  const double x = range.left + (range.right - range.left) * place.x;
  const double y = range.top + (range.bottom - range.top) * place.y;
  const ScreenRect box = {x, y, x + width, y + height};
  return {.corner_range = range,
          .box = box,
          .panel = {x - 6, y - 4, box.right, box.bottom},
          .bar = {x, y + kTitleHeight, x + bar_width, y + kTitleHeight + bar_height},
          .grip = {box.right - 10, box.bottom - 10, box.right + 2, box.bottom + 2}};
}

Point2 ReadoutAnchor(const Point2& point, std::span<const Point2> obstacle) {
  constexpr double kFarthest = 140;
  Point2 anchor = point;
  for (const Point2& p : obstacle) anchor = {std::min(anchor.x, p.x), std::max(anchor.y, p.y)};
  return {std::max(anchor.x, point.x - kFarthest), std::min(anchor.y, point.y + kFarthest)};
}

ScreenRect PlaceReadout(const ScreenRect& view, const Point2& anchor, const Point2& size) {
  constexpr double kGap = 30;
  // With the view's edge as the first argument, a NaN anchor ends up there.
  const double left = std::max(view.left, std::min(anchor.x - kGap - size.x, view.right - size.x));
  const double top = std::max(view.top, std::min(anchor.y + kGap, view.bottom - size.y));
  return {left, top, left + size.x, top + size.y};
}

std::vector<Point2> ReadoutOutline(const ScreenRect& panel) {
  constexpr int kStepsPerCorner = 4;
  const auto [left, top, right, bottom] = panel;
  const double radius = std::min({6.0, (right - left) / 2, (bottom - top) / 2});
  if (radius <= 0) return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};

  const Point2 centres[] = {{left + radius, top + radius},
                            {right - radius, top + radius},
                            {right - radius, bottom - radius},
                            {left + radius, bottom - radius}};
  std::vector<Point2> outline;
  for (int corner = 0; corner < 4; ++corner) {
    for (int step = 0; step <= kStepsPerCorner; ++step) {
      const double angle = (corner + double(step) / kStepsPerCorner) * std::numbers::pi / 2;
      outline.push_back({centres[corner].x - radius * std::cos(angle),
                         centres[corner].y - radius * std::sin(angle)});
    }
  }
  return outline;
}

}  // namespace kavel
