/*
 * Tests points and rectangles against closed outlines, and measures, clips, thins and moves
 * outlines held as plain corner lists. The rectangle test builds on the point test: it asks for
 * the four corners first, then looks for polygon edges that pass between them. Winding matters in
 * only some places: ConvexCcwPolygon brings an outline to counter-clockwise, and for consecutive
 * corners of such an outline ClipPolygonByEdge keeps the inner side. Nothing is shared between
 * calls.
 */
#include "engine/placement/polygon.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <limits>
#include <set>
#include <utility>

namespace kavel {
namespace {

// Used both as the reach of the inclusive edge test and as the amount by which RectInsidePolygon
// shrinks its rectangle, so that both forgive the same rounding.
constexpr double kEdgeTolerance = 1e-9;

bool LiesOnOutline(std::span<const Point2> polygon, Point2 point) {
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Point2 nearest = NearestOnSegment(polygon[i], NextCorner(polygon, i), point);
    if (SquaredDistance(nearest, point) <= kEdgeTolerance * kEdgeTolerance) return true;
  }
  return false;
}

// Returns the parameter (0 to 1) of the point on the segment that is nearest to `point`.
double NearestShareOfSegment(Point2 from, Point2 to, Point2 point) {
  const double dx = to.x - from.x;
  const double dy = to.y - from.y;
  const double squared_length = dx * dx + dy * dy;
  // A segment shorter than about 1e-12 counts as its first end, which avoids a division by zero.
  // The negated comparison sends a NaN length here too.
  if (!(squared_length > 1e-24)) return 0;
  return std::clamp(((point.x - from.x) * dx + (point.y - from.y) * dy) / squared_length, 0.0, 1.0);
}

struct Rect {
  double x0, y0, x1, y1;
};

// Liang-Barsky clipping. An edge that only touches the rectangle is clipped to zero length.
bool EdgeCrossesRect(Point2 from, Point2 to, const Rect& rect) {
  const double dx = to.x - from.x;
  const double dy = to.y - from.y;
  double enter = 0;
  double leave = 1;
  // Each call narrows the range from `enter` to `leave` by one side; `p` is the movement towards
  // that side and `q` the distance to it. For an edge from x = -1 to 3 and a rectangle from 0 to
  // 2, the calls give enter = -1 / -4 = 0.25 and leave = 3 / 4 = 0.75.
  const auto cut = [&](double p, double q) {
    // An edge parallel to this side never meets it, so its start decides; running exactly along
    // the side is not crossing.
    if (p == 0) return q > 0;
    const double r = q / p;
    if (p < 0) enter = std::max(enter, r);
    if (p > 0) leave = std::min(leave, r);
    return true;
  };
  return cut(-dx, from.x - rect.x0) && cut(dx, rect.x1 - from.x) && cut(-dy, from.y - rect.y0) &&
         cut(dy, rect.y1 - from.y) && leave - enter > 1e-12;
}

}  // namespace

// Counts the edges to the right of the point; an odd number means inside. In a square from 0 to 2,
// the point (1, 1) has only the edge at x = 2 on its right.
bool PointInPolygon(std::span<const Point2> polygon, EdgeRule rule, Point2 point) {
  if (polygon.size() < 3) return false;
  bool inside = false;
  Point2 a = polygon.back();
  for (const Point2 b : polygon) {
    // Using <= for both ends counts a corner at the point's height once, not twice, and skips
    // horizontal edges, which would divide by zero.
    if ((a.y <= point.y) != (b.y <= point.y) &&
        a.x + (point.y - a.y) * (b.x - a.x) / (b.y - a.y) > point.x) {
      inside = !inside;
    }
    a = b;
  }
  return inside || (rule == EdgeRule::kInclusive && LiesOnOutline(polygon, point));
}

bool RectInsidePolygon(std::span<const Point2> polygon, EdgeRule rule, Point2 centre,
                       Point2 half_size) {
  const Rect rect{centre.x - half_size.x, centre.y - half_size.y, centre.x + half_size.x,
                  centre.y + half_size.y};
  for (const Point2 corner : {Point2{rect.x0, rect.y0}, Point2{rect.x1, rect.y0},
                              Point2{rect.x1, rect.y1}, Point2{rect.x0, rect.y1}}) {
    if (!PointInPolygon(polygon, rule, corner)) return false;
  }
  // Corners inside are not enough: a notch of a concave outline can enter between them. The test
  // uses a slightly smaller rectangle so that edges along its sides pass.
  const Rect inner{rect.x0 + kEdgeTolerance, rect.y0 + kEdgeTolerance, rect.x1 - kEdgeTolerance,
                   rect.y1 - kEdgeTolerance};
  // A rectangle at most 2e-9 wide or high has no interior left to cross, so the corner test alone
  // decides.
  if (inner.x1 <= inner.x0 || inner.y1 <= inner.y0) return true;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    if (EdgeCrossesRect(polygon[i], NextCorner(polygon, i), inner)) return false;
  }
  return true;
}

double SignedArea(std::span<const Point2> polygon) {
  double doubled = 0;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Point2 next = NextCorner(polygon, i);
    // Shoelace formula. The unit square wound counter-clockwise adds 0 + 1 + 1 + 0 = 2, hence the
    // halving at the end.
    doubled += polygon[i].x * next.y - next.x * polygon[i].y;
  }
  return doubled / 2;
}

Polygon ConvexCcwPolygon(std::span<const Point2> polygon) {
  if (polygon.size() < 3) return {};
  const double doubled_area = 2 * SignedArea(polygon);
  if (!(std::fabs(doubled_area) >= 1e-12)) return {};
  Polygon result(polygon.begin(), polygon.end());
  if (doubled_area < 0) std::reverse(result.begin(), result.end());
  for (std::size_t i = 0; i < result.size(); ++i) {
    const Point2 a = result[i];
    const Point2 b = result[(i + 1) % result.size()];
    const Point2 c = result[(i + 2) % result.size()];
    const double turn = (b.x - a.x) * (c.y - b.y) - (b.y - a.y) * (c.x - b.x);
    // After the reversal every turn must be to the left. The tolerance admits corners on a
    // straight line, and the negation rejects NaN.
    if (!(turn >= -1e-9)) return {};
  }
  return result;
}

void ClipPolygonByEdge(Polygon& polygon, Point2 from, Point2 to) {
  const auto side = [&](Point2 p) {
    return (p.y - from.y) * (to.x - from.x) - (p.x - from.x) * (to.y - from.y);
  };
  Polygon kept;
  kept.reserve(polygon.size() + 1);
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Point2 p = polygon[i];
    const Point2 q = NextCorner(polygon, i);
    const double s = side(p);
    const double t = side(q);
    if (s >= 0) kept.push_back(p);
    // Only strictly opposite sides add a crossing point. A corner on the line has a side of 0 and
    // was already kept above, so it is not added twice.
    if ((s > 0 && t < 0) || (s < 0 && t > 0)) {
      // With s = 1 and t = -3 the line is met at 1 / 4 of the way from `p` to `q`.
      const double share = s / (s - t);
      kept.push_back({p.x + (q.x - p.x) * share, p.y + (q.y - p.y) * share});
    }
  }
  polygon = std::move(kept);
}

Polygon ThinnedPolygon(std::span<const Point2> polygon, std::size_t most_corners) {
  assert(most_corners >= 3);
  const std::size_t count = polygon.size();
  if (count <= most_corners) return {polygon.begin(), polygon.end()};

  struct Corner {
    std::size_t before, after;  // its remaining neighbours
    double area = 0;            // of the triangle with them
  };
  std::vector<Corner> corners;
  std::set<std::pair<double, std::size_t>> remaining;  // by area
  const auto measure = [&](std::size_t i) {
    Corner& corner = corners[i];
    // The set's key contains the area, so the old entry must go before the area changes.
    // `corner.area` must equal the stored key at all times.
    remaining.erase({corner.area, i});
    const Point2 triangle[] = {polygon[corner.before], polygon[i], polygon[corner.after]};
    const double area = std::fabs(SignedArea(triangle));
    // NaN would break the set's order.
    corner.area = std::isnan(area) ? std::numeric_limits<double>::infinity() : area;
    remaining.emplace(corner.area, i);
  };
  for (std::size_t i = 0; i < count; ++i) {
    corners.push_back({(i + count - 1) % count, (i + 1) % count});
    measure(i);
  }
  while (remaining.size() > most_corners) {
    // The removed corner's neighbours are linked to each other first and only then measured,
    // because their triangles now span the gap.
    const Corner removed = corners[remaining.extract(remaining.begin()).value().second];
    corners[removed.before].after = removed.after;
    corners[removed.after].before = removed.before;
    measure(removed.before);
    measure(removed.after);
  }

  Polygon thinned;
  for (std::size_t i = 0; i < count; ++i) {
    // A removed corner is no longer anyone's neighbour, so it never returns to the set. Walking by
    // index keeps the outline's order.
    if (remaining.contains({corners[i].area, i})) thinned.push_back(polygon[i]);
  }
  return thinned;
}

void AppendRectCorners(std::vector<Point2>& points, Point2 centre, Point2 half_size) {
  const double x0 = centre.x - half_size.x, x1 = centre.x + half_size.x;
  const double y0 = centre.y - half_size.y, y1 = centre.y + half_size.y;
  points.insert(points.end(), {{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}});
}

Polygon TranslatedPolygon(std::span<const Point2> polygon, Point2 by) {
  Polygon result(polygon.begin(), polygon.end());
  for (Point2& p : result) p = {p.x + by.x, p.y + by.y};
  return result;
}

Point2 NearestOnSegment(Point2 from, Point2 to, Point2 point) {
  const double share = NearestShareOfSegment(from, to, point);
  return {from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share};
}

double SquaredDistance(Point2 a, Point2 b) {
  return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y);
}

Point2 MeanPoint(std::span<const Point2> points) {
  Point2 sum;
  for (const Point2 p : points) sum = {sum.x + p.x, sum.y + p.y};
  const double count = static_cast<double>(points.size());
  return {sum.x / count, sum.y / count};
}

}  // namespace kavel
