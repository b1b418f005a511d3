/*
 * Checks how a requested lens shift is brought back into the region the lens allows: for one typed
 * component, for a pair, for a stored shift of a rig, and for the speed of a drag. The cases also
 * fix the fallbacks, which differ by function: a missing region imposes no limit, a region nothing
 * fits keeps the old value or the seed, and NaN must not reach the result.
 */
#include "engine/placement/shift_limits.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/placement/stack_fit.h"
#include "tests/engine/placement/regions.h"

namespace kavel {
namespace {

constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();
constexpr ShiftAxis kH = ShiftAxis::kHorizontal;
constexpr ShiftAxis kV = ShiftAxis::kVertical;

// EXPECT_NEAR fails on NaN whatever the tolerance, and a tolerance of 0 demands the exact value.
void ExpectShift(Point2 got, Point2 expected, double tolerance) {
  EXPECT_NEAR(got.x, expected.x, tolerance);
  EXPECT_NEAR(got.y, expected.y, tolerance);
}

TEST(ShiftLimits, ATypedComponentPushesTheOtherOneAside) {
  const ShiftRegion diamond{.polygon = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}}, .width = 0.5};
  struct Case {
    const char* name;
    ShiftRegion region;
    bool snap;
    ShiftAxis edited;
    Point2 shift;
    double target;
    Point2 result;
    double tolerance;
  };
  // Snapping turns 0.123456 into 0.12345, yet without a region the typed value stays as it is. In
  // the diamond, half a picture takes 0.25 each way, so |x| + |y| may reach 0.5: typing 0.3 pushes
  // the other component from 0.4 down to 0.2. In the L, going right to 0.75 forces the picture
  // below the notch, to -0.25.
  const Case cases[] = {
      {"no region", {}, true, kH, {0.1, 0.2}, 0.123456, {0.123456, 0.2}, 0},
      {"fits", SquareRegion(), true, kV, {0.1, 0.2}, 0.123456, {0.1, 0.12345}, 1e-12},
      {"the other one gives way", diamond, false, kH, {0, 0.4}, 0.3, {0.3, 0.2}, 1e-6},
      {"both have limits", diamond, false, kH, {0.1, 0.3}, 2, {0.5, 0}, 1e-6},
      {"dented region", LRegion(), false, kH, {-0.5, 0.7}, 3, {0.75, -0.25}, 1e-5},
      {"nothing fits", SquareRegion(0.1), false, kH, {0.1, 0.2}, 0.4, {0.1, 0.2}, 0},
      {"no number", SquareRegion(), false, kH, {0.1, 0.2}, kNaN, {0.1, 0.2}, 0},
      {"beside no number", SquareRegion(), false, kH, {0.1, kNaN}, 0.3, {0.3, 0}, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    ExpectShift(FindShiftLimitAlongAxis(c.region, {}, c.snap, c.edited, c.shift, c.target),
                c.result, c.tolerance);
  }
}

TEST(ShiftLimits, APairGoesToTheNearestThatFitsOrBack) {
  const Point2 seed{0.01, 0.02};
  ExpectShift(ClampShiftPairToRegion({}, {}, true, {7, 8}, seed), {7, 8}, 0);
  ExpectShift(ClampShiftPairToRegion(SquareRegion(), {}, true, {7, 0.2}, seed), {0.5, 0.2}, 1e-12);
  // The picture is larger than this region, so there is no nearest shift and the seed comes back;
  // a NaN component has the same effect.
  ExpectShift(ClampShiftPairToRegion(SquareRegion(0.1), {}, false, {7, 8}, seed), seed, 0);
  ExpectShift(ClampShiftPairToRegion(SquareRegion(), {}, false, {kNaN, 8}, seed), seed, 0);
}

TEST(ShiftLimits, AStoredShiftMovesOnlyWhenItHasTo) {
  const StackGrid single, pair{true, 2, 1, 1, 0}, wide{true, 2, 1, 5, 0};
  ShiftRegion aside = SquareRegion();
  // The smallest shift that fits is now 2.50002. Rounding it to a coarser step such as 2.5 would
  // land outside, which the fit check below would catch.
  for (Point2& p : aside.polygon) p.x += 3.00002;
  struct Case {
    const char* name;
    StackGrid grid;
    ShiftRegion region;
    bool is_custom;
    Point2 shift, result;
    bool changed, rig_fits;
  };
  // A single custom machine is exempt from the limit, a stacked one is not. At picture width 2 the
  // pair takes 0.25 up and down, which leaves 0.5 - 0.25 for the common shift. The wide rig needs
  // 1.25 each way and fits nowhere, so its shift is left alone and reported through rig_fits.
  const Case cases[] = {
      {"fits", single, SquareRegion(), false, {0.1, 0.2}, {0.1, 0.2}, false, true},
      {"custom", single, SquareRegion(), true, {3, 0}, {3, 0}, false, true},
      {"catalogue", single, SquareRegion(), false, {3, 0}, {0.5, 0}, true, true},
      {"stacked custom", pair, SquareRegion(), true, {0, 3}, {0, 0.25}, true, true},
      {"rig too high", wide, SquareRegion(), false, {0, 3}, {0, 3}, false, false},
      {"dented", single, LRegion(), false, {0.3, 0.2}, {0.3, -0.25}, true, true},
      {"limit below a step", single, aside, false, {0, 0}, {2.50002, 0}, true, true},
      {"no number", single, SquareRegion(), false, {kNaN, 0}, {0, 0}, true, true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const ShiftClampResult result =
        ClampStackShiftToRegion(c.grid, c.region, c.is_custom, c.shift, 2);
    ExpectShift({result.h, result.v}, c.result, 1e-4);
    EXPECT_EQ(result.changed, c.changed);
    if (result.changed) {
      const std::vector<Point2> offsets = TileOffsets(c.grid, 2);
      EXPECT_TRUE(
          FootprintFitsRegion(c.region, PictureFootprint(c.region, offsets), {result.h, result.v}));
    }
    EXPECT_EQ(result.rig_fits, c.rig_fits);
  }
}

TEST(ShiftLimits, ADragSlowsDownWhenItsTravelIsShort) {
  // The square allows a travel of 1 along each axis.
  const std::pair<double, double> cases[] = {{5, 0.25}, {-5, 0.25}, {1, 0.02}, {10, 1},
                                             {400, 1},  {0, 1},     {kNaN, 1}};
  for (const auto& [pixels, gain] : cases) {
    EXPECT_NEAR(RegionTravelRatio(SquareRegion(), {}, {pixels, 10, 0.02}), gain, 1e-9) << pixels;
  }
  EXPECT_EQ(RegionTravelRatio({}, {}, {5, 10, 0.02}), 1);
}

}  // namespace
}  // namespace kavel
