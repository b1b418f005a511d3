/*
 * Checks the arithmetic of lens shifts: reading typed values, holding a shift inside its travel,
 * snapping it, and converting it to and from shown percentages. Horizontal and vertical shifts are
 * both fractions of the image width, which is why the aspect or the image size comes along. The
 * zone test ties the shift limits to the region and footprint used for placement, so both must
 * agree on the same diamond.
 */
#include "engine/placement/lens_shift.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "engine/placement/stack_fit.h"

namespace kavel {
namespace {

TEST(LensShift, FractionsAndPercentages) {
  // 10 is still taken as a fraction while 50 is read as a percentage, and negative input becomes
  // 0.
  const std::pair<double, double> cases[] = {{50, 0.5}, {10, 10}, {0.25, 0.25}, {-3, 0}};
  for (const auto& [typed, fraction] : cases) EXPECT_EQ(AsFraction(typed), fraction);
}

TEST(LensShift, ACustomShiftStaysInsideItsDiamond) {
  const ShiftTravel even{.up = 0.5, .down = 0.5, .left = 0.5, .right = 0.5};
  const ShiftTravel uneven{.up = 0.6, .down = 0, .left = 0.2, .right = 0.4};
  struct Case {
    ShiftTravel travel;
    Point2 asked, held;
  };
  // Each axis is first held to its own travel, then both are scaled until |x| / travel + |y| /
  // travel is at most 1. For (-0.3, 0.6) x becomes -0.2, the sum is 1 + 1 = 2, and halving gives
  // (-0.1, 0.3). Scaling at once would give (-0.12, 0.24).
  const Case cases[] = {
      {even, {0.4, 0.4}, {0.25, 0.25}}, {even, {0.6, 0}, {0.5, 0}},
      {even, {0.2, 0.3}, {0.2, 0.3}},   {uneven, {-0.3, 0.6}, {-0.1, 0.3}},
      {uneven, {0.4, -0.2}, {0.4, 0}},
  };
  for (const Case& c : cases) {
    const Point2 held = HoldCustomShiftInZone(c.travel, c.asked);
    EXPECT_NEAR(held.x, c.held.x, 1e-12) << c.asked.x << ' ' << c.asked.y;
    EXPECT_NEAR(held.y, c.held.y, 1e-12) << c.asked.x << ' ' << c.asked.y;
  }
}

TEST(LensShift, TheZoneHoldsWhatTheDiamondHolds) {
  const ShiftTravel travel{.up = 0.6, .down = 0, .left = 0.2, .right = 0.4, .aspect = 0.5625};
  const ShiftRegion zone = CustomShiftZoneRegion(travel);
  const Footprint picture = PictureFootprint(zone);
  // These points lie on the diamond's border: for (0.2, 0.3) the sum is 0.2 / 0.4 + 0.3 / 0.6 = 1.
  for (const Point2 limit : {Point2{0.4, 0}, {-0.2, 0}, {0, 0.6}, {0.2, 0.3}, {-0.1, 0.3}}) {
    EXPECT_TRUE(FootprintFitsRegion(zone, picture, limit)) << limit.x << ' ' << limit.y;
    const Point2 beyond{1.00001 * limit.x, 1.00001 * limit.y};
    EXPECT_FALSE(FootprintFitsRegion(zone, picture, beyond)) << limit.x << ' ' << limit.y;
  }
  EXPECT_TRUE(FootprintFitsRegion(zone, picture, {0, 0}));
  EXPECT_FALSE(FootprintFitsRegion(zone, picture, {0, -1e-6}));
}

TEST(LensShift, SnappingTruncatesExceptJustBelowAMultiple) {
  struct Case {
    double a, step, snapped;
  };
  // 0.000149 is 2.98 steps and drops to 2, but 0.0001499 is 2.998 steps and counts as 3. Negative
  // values mirror this, and a step of 0 or infinity leaves the value alone.
  const Case cases[] = {
      {0.000149, 5e-5, 1e-4},      {0.0001499, 5e-5, 1.5e-4},
      {-0.0001499, 5e-5, -1.5e-4}, {-0.000149, 5e-5, -0.0001},
      {0.123456, 0, 0.123456},     {0.123456, std::numeric_limits<double>::infinity(), 0.123456},
  };
  for (const Case& c : cases) EXPECT_NEAR(SnapToMultiple(c.a, c.step), c.snapped, 1e-15) << c.a;
}

TEST(LensShift, AShownShiftReadsBackToItself) {
  std::mt19937 random(3);
  std::uniform_real_distribution<double> shift(-1.5, 1.5);
  for (int i = 0; i < 2000; ++i) {
    const Point2 stored = SnapShiftPairToDisplayPrecision({shift(random), shift(random)}, 0.5625);
    const double h = ShiftToHalfHeightPercent(ShiftAxis::kHorizontal, 1920, 1080, stored.x);
    const double v = ShiftToHalfHeightPercent(ShiftAxis::kVertical, 1920, 1080, stored.y);
    const Point2 typed{h / 100 / ShiftHalfHeightFactor(ShiftAxis::kHorizontal, 1920, 1080),
                       v / 100 / ShiftHalfHeightFactor(ShiftAxis::kVertical, 1920, 1080)};
    ASSERT_NEAR(typed.x, stored.x, 1e-12);
    ASSERT_NEAR(typed.y, stored.y, 1e-12);
    // Rounding on the way back must not drop the shift to the next lower step, or it would creep
    // each time it is shown and typed again.
    const Point2 again = SnapShiftPairToDisplayPrecision(typed, 0.5625);
    ASSERT_NEAR(again.x, stored.x, 1e-12);
    ASSERT_NEAR(again.y, stored.y, 1e-12);
  }
  EXPECT_NEAR(ShiftToHalfHeightPercent(ShiftAxis::kHorizontal, 1920, 1080, 0.25), 50, 1e-9);
  // 0.28125 * 1920 = 540 pixels, which is half of 1080 and so 100 %.
  EXPECT_NEAR(ShiftToHalfHeightPercent(ShiftAxis::kVertical, 1920, 1080, 0.28125), 100, 1e-9);
  EXPECT_EQ(ShiftHalfHeightFactor(ShiftAxis::kVertical, 1920, 0), 1);
}

TEST(LensShift, AMovedRigLeavesItsPicture) {
  // The move counts in units of the last argument: x gains 50 / 400 = 0.125 and y loses 100 / 400
  // = 0.25. A size of 0 leaves the shift as it is.
  EXPECT_EQ(ShiftAfterRigMove({0.25, 0.5}, {50, 100}, 400), (Point2{0.375, 0.25}));
  EXPECT_EQ(ShiftAfterRigMove({0.1, 0.2}, {50, 100}, 0), (Point2{0.1, 0.2}));
}

}  // namespace
}  // namespace kavel
