/*
 * Checks the shapes that enclose a projected picture when it is rendered as a light: cones, a
 * collar, a gobo window and gate boxes. Expected numbers follow from the throw ratio, aspect and
 * shift, widened by a margin of 2 percent where a cone has to hold the picture. Extreme lenses and
 * unusable numbers are included because the results must stay finite or be marked invalid.
 */
#include "engine/beam/projection_light.h"

#include <limits>
#include <numbers>

#include "tests/engine/beam/near.h"

namespace kavel {
namespace {

constexpr ProjectionParams kStraight = {.throw_ratio = 2, .aspect = 0.5};
constexpr ProjectionParams kShifted = {
    .throw_ratio = 0.8, .aspect = 0.5625, .shift_h = 0.3, .shift_v = 0.5};

TEST(ProjectionLight, LookAtFindsAnUpWhereTheGivenOneIsParallel) {
  EXPECT_EQ(LookAtMatrix({0, 0, 1}, {0, 1, 0}, 0), Matrix4x4());
  // Direction and up coincide, so their cross product vanishes and another up must be found. The Z
  // axis still has to be the direction.
  const Matrix4x4 steep = LookAtMatrix({0, 1, 0}, {0, 1, 0}, 0);
  EXPECT_EQ(steep.AxisX(), (Vector3D{0, 0, 1}));
  EXPECT_EQ(steep.AxisY(), (Vector3D{1, 0, 0}));
  EXPECT_EQ(steep.AxisZ(), (Vector3D{0, 1, 0}));
  EXPECT_TRUE(Near(LookAtMatrix({0, 0, 1}, {0, 1, 0}, std::numbers::pi / 2).AxisX(), {0, 1, 0}));

  const double nan = std::numeric_limits<double>::quiet_NaN();
  // The first two are too short to give a direction, 1e200 overflows when squared, and NaN has no
  // direction; all end in the identity.
  for (const double x : {1e-11, 0.0, 1e200, nan}) {
    EXPECT_EQ(LookAtMatrix({x, 0, 0}, {0, 1, 0}, 0), Matrix4x4()) << x;
  }
}

TEST(ProjectionLight, TiltedConeOfAStraightPicture) {
  const TiltedProjectionCone cone = FitTiltedProjectionCone(kStraight);
  EXPECT_EQ(cone.axis, (Vector3D{0, 0, -1}));
  EXPECT_EQ(cone.tilt_x, (Vector3D{1, 0, 0}));
  EXPECT_EQ(cone.tilt_y, (Vector3D{0, 1, 0}));
  EXPECT_EQ(cone.tilt_z, (Vector3D{0, 0, 1}));
  // Half the picture's width over its distance is 1 / (2 * 2) = 0.25, and the margin of 1.02 makes
  // it 0.255.
  EXPECT_TRUE(NearAll({cone.max_u, cone.max_v}, {0.255, 0.1275}));
  // The slope would be 50 here, so a cap takes over.
  EXPECT_EQ(FitTiltedProjectionCone({.throw_ratio = 0.01, .aspect = 0.5}).max_u, 11.43);
}

TEST(ProjectionLight, BothConesHoldEveryCornerOfAShiftedPicture) {
  const TiltedProjectionCone cone = FitTiltedProjectionCone(kShifted);
  const double untilted = FitUntiltedConeTangent(kShifted);
  ProjectionParams params = kShifted;
  params.screen_width = 1;
  double widest = 0;
  for (const Vector3D& corner : ProjectedRectCorners(ProjectedRectAt(params, 0.8))) {
    // Depth is taken along the tilted axis, as max_u and max_v are slopes against that axis.
    // Dividing them by 1.02 removes the margin, and 1e-12 allows for rounding.
    const double depth = Dot(corner, cone.axis);
    EXPECT_LE(std::fabs(Dot(corner, cone.tilt_x)) / depth, cone.max_u / 1.02 + 1e-12);
    EXPECT_LE(std::fabs(Dot(corner, cone.tilt_y)) / depth, cone.max_v / 1.02 + 1e-12);
    // The untilted cone is round about the lens axis, so the corner farthest from that axis sets
    // its slope.
    widest = std::max(widest, std::hypot(corner.x, corner.y) / 0.8);
  }
  EXPECT_NEAR(untilted, 1.02 * widest, 1e-12);
}

TEST(ProjectionLight, GateScaleHasAFloorUnderTheDepth) {
  EXPECT_NEAR(ProjectionGateScale(kStraight, 5), 2.5, 1e-12);
  // 5 / 0.01 would be 500; the result 100 is 5 / 0.05, the smallest ratio used.
  EXPECT_NEAR(ProjectionGateScale({.throw_ratio = 0.01, .aspect = 0.5}, 5), 100, 1e-9);
}

TEST(ProjectionLight, CollarGoesRoundFromTheBottomLeft) {
  const CollarCornerSet collar = CollarCorners(kStraight, 1);
  ASSERT_TRUE(collar.valid);
  // 0.2805 is the cone's slope of 0.255 widened by another 1.1, at depth 1.
  EXPECT_TRUE(Near(collar.corners[0], {-0.2805, -0.14025, -1}));
  EXPECT_TRUE(Near(collar.corners[1], {0.2805, -0.14025, -1}));
  EXPECT_TRUE(Near(collar.corners[2], {0.2805, 0.14025, -1}));
  EXPECT_TRUE(Near(collar.corners[3], {-0.2805, 0.14025, -1}));

  // So close and so far off the axis that one corner lies behind the tilted axis's plane.
  EXPECT_FALSE(CollarCorners({.throw_ratio = 0.1, .aspect = 0.5, .shift_h = 0.4}, 1).valid);
  const double nan = std::numeric_limits<double>::quiet_NaN();
  EXPECT_FALSE(CollarCorners({.throw_ratio = 1, .aspect = 1, .shift_h = nan}, 1).valid);
}

TEST(ProjectionLight, GoboWindowReachesBeyondThePicture) {
  const GoboWindowFit square = UntiltedGoboWindow({.throw_ratio = 1, .aspect = 1});
  // The corner's slope is hypot(0.5, 0.5) * 1.02 = 0.72125. The side is twice that, in picture
  // widths, and starts at 0.5 - 0.72125.
  EXPECT_TRUE(NearAll({square.cone_tangent, square.side, square.u0, square.v0},
                      {0.72125, 1.44250, -0.22125, -0.22125}, 1e-5));
  // The lens axis is at the window's centre, offset from the picture's centre by the shift.
  const GoboWindowFit shifted = UntiltedGoboWindow(kShifted);
  EXPECT_NEAR(shifted.u0 + shifted.side / 2, 0.5 - 0.3, 1e-12);
  // Here v counts picture heights downwards while the shift is in widths, hence the division by
  // the aspect.
  EXPECT_NEAR(shifted.v0 + shifted.side / 0.5625 / 2, 0.5 + 0.5 / 0.5625, 1e-12);
}

TEST(ProjectionLight, GateBoxIsAtLeastAsDeepAsTheClearance) {
  // The scale is the clearance over the throw ratio but at least 10: 5 / 0.8 = 6.25 is raised to
  // 10, 5 / 0.25 = 20 stands, and a ratio of 0 also gives 10.
  EXPECT_EQ(OpenBoxCacheScale(0.8, 5), 10);
  EXPECT_EQ(OpenBoxCacheScale(0.25, 5), 20);
  EXPECT_EQ(OpenBoxCacheScale(0, 5), 10);
  const GateBoxExtents box =
      OpenBoxCacheExtents({.throw_ratio = 0.8, .aspect = 0.5625, .shift_h = 0.1}, 5);
  EXPECT_TRUE(
      NearAll({box.scale, box.width, box.height, box.depth, box.offset_right, box.offset_up},
              {10, 10, 5.625, 8, 1, 0}));
}

TEST(ProjectionLight, ShadowGateClearanceClimbsALadder) {
  const double infinity = std::numeric_limits<double>::infinity();
  // The clearance stays between 0.02 and 0.25. The values between are 0.02 * 1.15 and 0.02 *
  // 1.15^18, so nearby reaches can share a rung.
  const std::pair<double, double> cases[] = {{0, 0.02},      {10, 0.02},  {40, 0.023},
                                             {450, 0.24751}, {500, 0.25}, {infinity, 0.25}};
  for (const auto& [reach, clearance] : cases) {
    EXPECT_NEAR(ShadowGateClearanceFor(reach), clearance, 1e-5) << reach;
  }
}

}  // namespace
}  // namespace kavel
