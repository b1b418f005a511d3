/*
 * Checks where a projector's picture lies at a given distance and how its corners and points map
 * to space. Rectangles are described around the lens axis, then turned into corners or placed
 * along a frame's directions. The later cases use the same geometry for lens changes and for units
 * of a stack that share a picture.
 */
#include "engine/beam/projection.h"

#include <limits>

#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

constexpr ProjectionParams kShifted = {
    .throw_ratio = 2, .aspect = 0.5625, .screen_width = 4, .shift_h = 0.1, .shift_v = 0.05};

std::vector<double> Numbers(const ProjectedRect& r) {
  return {r.centre_x, r.centre_y, r.half_extent_x, r.half_extent_y, r.distance};
}

TEST(Projection, PictureGrowsWithDistanceAndTheScreenDoesNot) {
  // The distance 8 is the throw ratio 2 times the width 4, so the picture has its nominal size.
  // Both shifts count in widths: 0.1 * 4 and 0.05 * 4.
  EXPECT_TRUE(NearAll(Numbers(ProjectedRectAt(kShifted, 8)), {0.4, 0.2, 2, 1.125, 8}));
  EXPECT_TRUE(NearAll(Numbers(ProjectedRectAt(kShifted, 0)), {0, 0, 0, 0, 0}));
  // Behind the lens the half extents turn negative and the shift is dropped.
  EXPECT_TRUE(NearAll(Numbers(ProjectedRectAt(kShifted, -8)), {0, 0, -2, -1.125, -8}));
  // The screen keeps its size while its centre moves out with the distance: the picture is 8 wide
  // at 16, and 0.1 of that is 0.8.
  EXPECT_TRUE(NearAll(Numbers(ProjectedScreenAt(kShifted, 16)), {0.8, 0.4, 2, 1.125, 16}));
  EXPECT_TRUE(NearAll(Numbers(ProjectedScreenAt(kShifted, 0)), {0, 0, 2, 1.125, 0}));

  ProjectionParams none = kShifted;
  for (const double width : {0.0, -1.0, std::numeric_limits<double>::quiet_NaN()}) {
    none.screen_width = width;
    EXPECT_EQ(ProjectedRectAt(none, 8), ProjectedRect{.distance = 8}) << width;
  }
}

TEST(Projection, CornersGoRoundFromTheTopLeft) {
  const PictureCorners expected = {{{-1, 0.5, -3}, {1, 0.5, -3}, {1, -0.5, -3}, {-1, -0.5, -3}}};
  EXPECT_EQ(ProjectedRectCorners({0, 0, 1, 0.5, 3}), expected);
}

TEST(Projection, ImagePointFollowsTheDirectionsGiven) {
  const BeamFrame projection = {.forward = {0, 0, -1}, .right = {1, 0, 0}, .up = {0, 1, 0}};
  EXPECT_TRUE(Near(ImagePoint({}, projection, kShifted, 8, {0.5, 0.5}), {2.4, 1.325, -8}));
  const BeamFrame world = {.forward = {0, 2, 0}, .right = {1, 0, 0}, .up = {0, 0, 1}};
  // The directions are not normalised: forward has length 2, so 8 along it reaches y = 2 + 16.
  EXPECT_TRUE(Near(ImagePoint({1, 2, 3}, world, kShifted, 8, {-0.5, 0}), {-0.6, 18, 3.2}));
}

TEST(Projection, LensChangeHoldsTheDistanceOrTheWidth) {
  const auto held =
      LensChangeFrames(kShifted, {.hold_distance = true, .tr_min = 0, .tr_max = 2, .distance = 10});
  // At a fixed distance a ratio of 0 is replaced by 0.001, which makes the picture 10000 wide.
  EXPECT_TRUE(NearAll(Numbers(held[0]), {1000, 500, 5000, 2812.5, 10}));
  EXPECT_TRUE(NearAll(Numbers(held[1]), {0.5, 0.25, 2.5, 1.40625, 10}));

  const auto wide = LensChangeFrames(kShifted, {.tr_min = 0, .tr_max = 2, .distance = 10});
  // With the width held, nothing is divided by the ratio, so 0 stays 0 and gives distance 0.
  EXPECT_TRUE(NearAll(Numbers(wide[0]), {0.4, 0.2, 2, 1.125, 0}));
  EXPECT_TRUE(NearAll(Numbers(wide[1]), {0.4, 0.2, 2, 1.125, 8}));
}

TEST(Projection, StackUnitHasItsOwnFrustumOnlyWhenItFallsShort) {
  const PictureCorners shared = {{{-1, 1, -4}, {1, 1, -4}, {1, -1, -4}, {-1, -1, -4}}};
  const Vector3D apex = {0.5, 0.25, 0};
  const auto together = ShiftedFrustumCornersAtDepth(apex, shared, false, kShifted, 4);
  EXPECT_TRUE(together.valid);
  EXPECT_EQ(together.corners, shared);

  // 2 wide and 1.125 high, its centre 0.2 and 0.1 off the apex.
  const auto own = ShiftedFrustumCornersAtDepth(apex, shared, true, kShifted, 4);
  EXPECT_TRUE(own.valid);
  EXPECT_TRUE(Near(own.corners[0], {-0.3, 0.9125, -4}));
  EXPECT_TRUE(Near(own.corners[2], {1.7, -0.2125, -4}));

  // No throw ratio is given; the half-width of about 2e6 is 4 / 1e-6 / 2, large but finite.
  const auto wide = ShiftedFrustumCornersAtDepth(apex, shared, true, {.aspect = 1}, 4);
  EXPECT_TRUE(wide.valid);
  EXPECT_NEAR(wide.corners[1].x, 2e6, 1);

  // The apex lies in the picture's plane, so no depth is left. The shared corners come back,
  // marked invalid.
  const auto behind = ShiftedFrustumCornersAtDepth({0, 0, -4}, shared, true, kShifted, 4);
  EXPECT_FALSE(behind.valid);
  EXPECT_EQ(behind.corners, shared);
}

}  // namespace
}  // namespace kavel
