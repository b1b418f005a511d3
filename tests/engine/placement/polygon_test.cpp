/*
 * Pins down the plane geometry that placement rests on: point and rectangle tests under two edge
 * rules, turning convex outlines counter-clockwise, and clipping by a line. The cases share the
 * outlines below and fix the answers for touching, degenerate and NaN input.
 */
#include "engine/placement/polygon.h"

#include <gtest/gtest.h>

#include <limits>

namespace kavel {
namespace {

const Polygon kSquare = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
const Polygon kL = {{0, 0}, {2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}};
const double kNaN = std::numeric_limits<double>::quiet_NaN();

TEST(Polygon, PointsOnAnEdge) {
  struct Case {
    Point2 point;
    bool strict, inclusive;
  };
  // kStrict treats opposite edges differently: x = 0 is inside, x = 1 is not. kInclusive takes
  // both and forgives an overshoot of 5e-10.
  const Case cases[] = {{{0.5, 0.5}, true, true},   {{1, 0.5}, false, true},
                        {{0, 0.5}, true, true},     {{1 + 5e-10, 0.5}, false, true},
                        {{1.1, 0.5}, false, false}, {{kNaN, 0.5}, false, false}};
  for (const Case& c : cases) {
    EXPECT_EQ(PointInPolygon(kSquare, EdgeRule::kStrict, c.point), c.strict) << c.point.x;
    EXPECT_EQ(PointInPolygon(kSquare, EdgeRule::kInclusive, c.point), c.inclusive) << c.point.x;
  }
  EXPECT_FALSE(PointInPolygon(Polygon{{0, 0}, {1, 1}}, EdgeRule::kInclusive, {0, 0}));
}

TEST(Polygon, RectanglesMayTouchButNotCross) {
  EXPECT_TRUE(RectInsidePolygon(kSquare, EdgeRule::kInclusive, {0.5, 0.5}, {0.5, 0.5}));
  EXPECT_FALSE(RectInsidePolygon(kSquare, EdgeRule::kStrict, {0.5, 0.5}, {0.5, 0.5}));
  // All corners lie inside; the notch reaches in between two of them.
  const Polygon notched = {{0, 0}, {4, 0}, {4, 3}, {2, 1}, {0, 3}};
  // Centre and half size make this rectangle reach up to y = 1.6, while the outline dips to 1 at x
  // = 2. In the next check the top is at 0.95 and clears the dip.
  EXPECT_FALSE(RectInsidePolygon(notched, EdgeRule::kStrict, {2, 1}, {1.5, 0.6}));
  EXPECT_TRUE(RectInsidePolygon(notched, EdgeRule::kStrict, {2, 0.5}, {1.5, 0.45}));
}

TEST(Polygon, OnlyConvexOutlinesBecomeCounterClockwise) {
  const Polygon clockwise(kSquare.rbegin(), kSquare.rend());
  EXPECT_EQ(ConvexCcwPolygon(clockwise), kSquare);
  const Polygon repeated = {{0, 0}, {1, 0}, {1, 0}, {1, 1}, {0, 1}};
  EXPECT_EQ(ConvexCcwPolygon(repeated), repeated);
  // An empty polygon is the refusal: for a concave, collinear, too short, NaN or empty outline.
  const Polygon refused[] = {
      kL, {{0, 0}, {1, 1}, {2, 2}}, {{0, 0}, {1, 0}}, {{0, 0}, {1, 0}, {1, kNaN}, {0, 1}}, {}};
  for (const Polygon& polygon : refused) EXPECT_TRUE(ConvexCcwPolygon(polygon).empty());
}

TEST(Polygon, ClippingKeepsTheLeftSide) {
  Polygon clipped = kSquare;
  // The cut runs upward, so its left side is the strip from x = 0 to 0.25, with area 0.25.
  ClipPolygonByEdge(clipped, {0.25, -1}, {0.25, 5});
  EXPECT_EQ(SignedArea(clipped), 0.25);
  ClipPolygonByEdge(clipped, {-1, 5}, {9, 5});
  EXPECT_TRUE(clipped.empty());
  ClipPolygonByEdge(clipped, {0, 0}, {1, 0});
  EXPECT_TRUE(clipped.empty());
}

}  // namespace
}  // namespace kavel
