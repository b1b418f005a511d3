/*
 * Checks the test that decides whether a box may meet a view frustum. The cases build planes from
 * an apex, three directions and a window of slopes, then ask about boxes; a box with equal corners
 * stands for a point. The window is off centre, so swapped or mirrored sides would show.
 */
#include "engine/beam/frustum.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

BoxCorners Box(const Vector3D& low, const Vector3D& high) {
  BoxCorners corners;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    // Bits 0, 1 and 2 of the index choose high x, y and z, so corner 5 has high x, low y and high
    // z.
    corners[i] = {i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z};
  }
  return corners;
}

// From (1, 2, 3) along +y. At y = 12 it spans x from 0 to 6 and z from 1 to 4.
Frustum Lopsided(double margin = 0) {
  return FrustumPlanes({1, 2, 3}, {.forward = {0, 1, 0}, .right = {1, 0, 0}, .up = {0, 0, 1}},
                       {.x0 = -0.1, .x1 = 0.5, .y0 = -0.2, .y1 = 0.1}, margin);
}

TEST(Frustum, HoldsThePointsOfItsWindow) {
  const struct {
    Vector3D point;
    bool inside, inside_with_margin;
  } cases[] = {
      {{0.01, 12, 1.01}, true, true}, {{5.99, 12, 3.99}, true, true}, {{1, 1e6, 3}, true, true},
      {{-0.59, 12, 3}, false, true},  {{-0.61, 12, 3}, false, false}, {{6.59, 12, 3}, false, true},
      {{6.61, 12, 3}, false, false},  {{1, 12, 0.71}, false, true},   {{1, 12, 0.69}, false, false},
      {{1, 12, 4.29}, false, true},   {{1, 12, 4.31}, false, false},  {{1, 2, 3}, false, false},
      {{1, -8, 3}, false, false},
  };
  // The margin is a share of the window's own size: at depth 10 the window is 6 wide, so 0.1 moves
  // the left side from 0 to -0.6.
  for (const auto& [point, inside, inside_with_margin] : cases) {
    SCOPED_TRACE(testing::Message() << point.x << ' ' << point.y << ' ' << point.z);
    EXPECT_EQ(BoxMayIntersectFrustum(Lopsided(), Box(point, point)), inside);
    EXPECT_EQ(BoxMayIntersectFrustum(Lopsided(0.1), Box(point, point)), inside_with_margin);
  }
}

TEST(Frustum, MeetsAWallWhoseCornersAreAllOutside) {
  EXPECT_TRUE(BoxMayIntersectFrustum(Lopsided(), Box({-50, 12, -50}, {50, 13, 50})));
  // The wall ends at y = 1, behind the apex at y = 2.
  EXPECT_FALSE(BoxMayIntersectFrustum(Lopsided(), Box({-50, 0, -50}, {50, 1, 50})));
}

TEST(Frustum, WithoutAxesHoldsNothing) {
  const Frustum flat = FrustumPlanes({}, {.forward = {}, .right = {}, .up = {}}, {-1, 1, -1, 1});
  EXPECT_FALSE(BoxMayIntersectFrustum(flat, Box({-1, -1, -1}, {1, 1, 1})));
}

}  // namespace
}  // namespace kavel
