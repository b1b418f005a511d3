/*
 * Places icons one at a time and never moves one again, so the order of the input decides who
 * gives way. SpreadHudIcons chooses the order, the directions and the spacing; SpreadAnchors hands
 * the points placed so far to FindRoom, which searches around the nearest obstacle.
 */
#include "engine/display/icon_spreading.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace kavel {
namespace {

constexpr Point2 kDown = {0, 1};
constexpr double kIconGap = 14;
// Lets an icon stand at exactly one spacing despite rounding.
constexpr double kSpacingSlack = 0.001;
// Within this share of the spacing, the direction from one anchor to the other means little.
constexpr double kOnTop = 0.3;
constexpr int kFarthestRing = 3;
// Straight on first, then 45 degrees at a time to alternating sides, and the opposite direction
// last.
constexpr int kEighthTurns[] = {0, 1, -1, 2, -2, 3, -3, 4};

double Distance(Point2 a, Point2 b) {
  return std::hypot(a.x - b.x, a.y - b.y);
}

// The nearest of `placed` that is less than `spacing` away from `point`.
std::optional<Point2> FindObstacle(std::span<const Point2> placed, Point2 point, double spacing) {
  std::optional<Point2> nearest;
  // Starting at the limit rather than at infinity means that points far enough away are never
  // reported.
  double least = spacing - kSpacingSlack;
  for (const Point2 other : placed) {
    if (const double distance = Distance(point, other); distance < least) {
      least = distance;
      nearest = other;
    }
  }
  return nearest;
}

Point2 UnitOrDown(Point2 vector) {
  const double length = std::hypot(vector.x, vector.y);
  return length < 0.001 ? kDown : Point2{vector.x / length, vector.y / length};
}

// Keeps a free anchor as it is. Otherwise it tries 3 rings of 8 directions around the obstacle,
// nearest ring first, and returns the anchor unchanged if all 24 places are taken.
Point2 FindRoom(std::span<const Point2> placed, Point2 anchor, Point2 preferred, double spacing) {
  const std::optional<Point2> obstacle = FindObstacle(placed, anchor, spacing);
  if (!obstacle) return anchor;
  // At a spacing of 38, anchors less than 11.4 pixels apart use the preferred direction.
  const bool on_top = Distance(anchor, *obstacle) < kOnTop * spacing;
  const Point2 away =
      UnitOrDown(on_top ? preferred : Point2{anchor.x - obstacle->x, anchor.y - obstacle->y});
  for (int ring = 1; ring <= kFarthestRing; ++ring) {
    for (const int eighths : kEighthTurns) {
      const Point2 direction = TurnedOnScreen(away, eighths * std::numbers::pi / 4);
      const Point2 candidate = {obstacle->x + ring * spacing * direction.x,
                                obstacle->y + ring * spacing * direction.y};
      // Checked against all placed icons, as moving away from one can run into another.
      if (!FindObstacle(placed, candidate, spacing)) return candidate;
    }
  }
  return anchor;
}

// Across the projector's axis: downwards, unless the bank icon lies on that side.
Point2 WidthIconSide(const HandleAnchors& anchors) {
  if (!anchors.target) return kDown;
  const Point2 target = *anchors.target;
  Point2 side = kDown;
  if (const Point2 centre = anchors.axis_centre.value_or(target); Distance(target, centre) > 1) {
    // A right angle to the axis, turned to point down, or right if the axis is vertical. A target
    // at (0, 0) with its centre at (10, 0) gives (0, -1), which is flipped to (0, 1).
    side = UnitOrDown({centre.y - target.y, target.x - centre.x});
    if (side.y < 0 || (side.x < 0 && std::abs(side.y) < 1e-6)) side = {-side.x, -side.y};
  }
  const Point2 bank = anchors.bank.value_or(target);
  // The bank's offset projected onto this side; half a pixel or less does not count.
  const bool taken = (bank.x - target.x) * side.x + (bank.y - target.y) * side.y > 0.5;
  return taken ? Point2{-side.x, -side.y} : side;
}

}  // namespace

std::vector<HudAnchor> SpreadAnchors(std::span<const HudAnchor> anchors,
                                     std::span<const Point2> directions, double spacing) {
  std::vector<HudAnchor> spread(anchors.size());
  std::vector<Point2> placed;
  for (std::size_t i = 0; i < anchors.size(); ++i) {
    // A hidden icon takes no room but keeps its empty entry, so indices match the input.
    if (!anchors[i]) continue;
    const Point2 preferred = i < directions.size() ? directions[i] : Point2();
    placed.push_back(FindRoom(placed, *anchors[i], preferred, spacing));
    spread[i] = placed.back();
  }
  return spread;
}

HandleAnchors SpreadHudIcons(const HandleAnchors& anchors, double icon_size) {
  const Point2 side = WidthIconSide(anchors);
  const HudAnchor in_order[] = {anchors.target, anchors.bank, anchors.width, anchors.axis_centre};
  const Point2 directions[] = {{0, 0}, {-side.x, -side.y}, side, {-1, 0}};
  // An icon size of 24 gives a spacing of 38; a negative size counts as 0.
  const std::vector<HudAnchor> spread =
      SpreadAnchors(in_order, directions, std::max(icon_size, 0.0) + kIconGap);
  return {spread[0], spread[1], spread[2], spread[3]};
}

bool LongEnoughOnScreen(Point2 vector) {
  return std::hypot(vector.x, vector.y) >= 2;
}

// A plain rotation, clockwise because y grows downwards: (1, 0) turned by pi / 2 becomes (0, 1).
Point2 TurnedOnScreen(Point2 vector, double angle) {
  const double cos = std::cos(angle);
  const double sin = std::sin(angle);
  return {vector.x * cos - vector.y * sin, vector.x * sin + vector.y * cos};
}

}  // namespace kavel
