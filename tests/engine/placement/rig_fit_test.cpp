/*
 * Checks how a rig of several machines shares one picture: the lens shift each unit needs, what
 * remains when a lens cannot reach it, and how the gap or the unit count is cut back until the rig
 * fits its shift region. Shifts are fractions of the picture, so distances in metres are divided
 * by the picture width passed along. The regions come from the shared helpers, whose default
 * square lets a picture of width 1 move 0.5 each way.
 */
#include "engine/placement/rig_fit.h"

#include <gtest/gtest.h>

#include <limits>

#include "tests/engine/placement/regions.h"

namespace kavel {
namespace {

constexpr std::int32_t kHuge = std::numeric_limits<std::int32_t>::max();

TEST(RigFit, EveryMachineShiftsItsPictureOntoTheCommonOne) {
  const StackGrid grid{true, 3, 1, 0.5, 0};
  const auto units = SolveStackUnitShifts(grid, {}, false, 5, {0, 0});
  ASSERT_EQ(units.size(), 3u);
  for (int row = 0; row < 3; ++row) {
    EXPECT_EQ(units[row].row, row);
    EXPECT_NEAR(units[row].y, 0.5 * (row - 1), 1e-12);
    // The unit's height is undone by its lens: row 0 sits 0.5 m low, and 0.5 / 5 gives a shift of
    // 0.1 up.
    EXPECT_NEAR(units[row].shift_v, 0.1 * (1 - row), 1e-12);
    EXPECT_EQ(units[row].shift_h, 0);
  }
  // With the grid switched off the three rows count for nothing, and the one unit keeps the shift
  // passed in.
  const auto single = SolveStackUnitShifts({false, 3, 1, 0.5, 0}, {}, false, 5, {0.1, 0.2});
  ASSERT_EQ(single.size(), 1u);
  EXPECT_EQ(single[0].shift_v, 0.2);
}

TEST(RigFit, WhatALensCannotReachIsLeftOver) {
  const StackGrid grid{true, 2, 1, 1, 0};  // needs a shift of 0.5 up and down at picture width 1
  struct Case {
    const char* name;
    ShiftRegion region;
    bool rig_fits;
    double shift_v, residual_v;  // of the bottom unit
  };
  // A half size of 0.8 leaves 0.8 - 0.5 = 0.3 of travel, so 0.2 of the needed 0.5 is left over. If
  // the rig is said to fit, or no picture fits the region at all, the full shift is returned
  // without a residual.
  const Case cases[] = {
      {"reached in part", SquareRegion(0.8), false, 0.3, 0.2},
      {"not tested", SquareRegion(0.8), true, 0.5, 0},
      {"fits nowhere", SquareRegion(0.2), false, 0.5, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    const StackUnitShift bottom =
        SolveStackUnitShifts(grid, c.region, c.rig_fits, 1, {0, 0}).front();
    EXPECT_NEAR(bottom.shift_v, c.shift_v, 1e-6);
    EXPECT_NEAR(bottom.residual_v, c.residual_v, 1e-6);
    EXPECT_EQ(UnitHasResidual(bottom), c.residual_v > 0);
  }
  // A residual of 0.01 on a picture 500 wide misses by 5; a negative width gives 0 instead of a
  // negative distance.
  EXPECT_NEAR(StackUnitMissDistance({.residual_h = 0.01}, 500), 5, 1e-12);
  EXPECT_EQ(StackUnitMissDistance({.residual_h = 0.01}, -1), 0);
}

TEST(RigFit, TheGapIsHeldAtTheLimitAndLetGoAgain) {
  // Two units side by side at picture width 1: the region allows them to be 0.63479 m apart.
  const ShiftRegion region = SquareRegion(0.5 + 0.63479 / 2);
  StackGrid grid{true, 1, 2, 0, 0.65};
  EXPECT_NEAR(MaxCrossPitchThatFits(grid, region, 0.6, 1), 0.63479, 1e-8);

  const GapLimitResult held = LimitStackRowPitchToRegion(grid, region, {0.6, 0.05, false}, 1);
  EXPECT_TRUE(held.held && held.changed);
  // The room is 0.63479 - 0.6 = 0.03479 m, cut down to whole millimetres. Rounding to the nearest
  // would give 0.035 and a pitch of 0.635, beyond the limit.
  EXPECT_NEAR(held.gap, 0.034, 1e-12);

  struct Case {
    const char* name;
    double cross_pitch;
    bool was_held, held;
  };
  // Letting go needs more room than holding on, which keeps the state from flickering at the
  // limit. A pitch of 0.6333 leaves about 1.5 mm and stays held, 0.6327 leaves about 2.1 mm and is
  // released. The gap itself stays as it was in all of these cases.
  const Case cases[] = {{"at the limit", 0.634, true, true},
                        {"1.5 mm of room", 0.6333, true, true},
                        {"2 mm of room", 0.6327, true, false},
                        {"never held", 0.634, false, false},
                        {"no gap", 0.6, true, false}};
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    grid.cross_pitch = c.cross_pitch;
    const GapLimitResult again =
        LimitStackRowPitchToRegion(grid, region, {0.6, held.gap, c.was_held}, 1);
    EXPECT_EQ(again.held, c.held);
    EXPECT_FALSE(again.changed);
    EXPECT_EQ(again.gap, held.gap);
  }
}

// Two units 0.4 apart at picture width 1, with the shift measured from `origin`.
TEST(RigFit, TheShiftCountsFromTheRigsOrigin) {
  struct Case {
    Point2 shift, origin;
    bool fits;
  };
  // Sideways the origin is subtracted: 0.6 - 0.2 = 0.4 is within 0.5, while 0.6 + 0.2 = 0.8 is
  // not. In height, an origin of 0 gives the two units 0.45 and 0.05; an origin of 0.2 raises the
  // bottom one to 0.65, out of reach.
  const Case cases[] = {{{0.6, 0.2}, {0.2, 0.2}, true},
                        {{0.6, 0.2}, {-0.2, 0.2}, false},
                        {{0, 0.45}, {0, 0}, true},
                        {{0, 0.45}, {0, 0.2}, false}};
  for (const Case& c : cases) {
    EXPECT_EQ(StackFitsRegion({true, 2, 1, 0.4, 0}, SquareRegion(), 1, {c.shift, c.origin}), c.fits)
        << c.shift.x << ' ' << c.origin.x << ' ' << c.origin.y;
  }
}

TEST(RigFit, ARigShrinksToWhatItsLensesReach) {
  struct Case {
    const char* name;
    StackGrid grid;
    StackCount reduced;
    ShiftRegion region;
    std::int32_t count;
  };
  // The picture is 1 m wide and can move 0.5 m each way; the bottom unit uses the full shift.
  const RigPlacement placement{.shift = {0, 0.5}, .origin = {0, 0}};
  // Upwards the units need 0.5, 0.1 and -0.3, and a fourth would need -0.7, so three remain.
  // Across, the row is centred: four units reach 0.45 to each side, five would reach 0.6. The
  // answer does not drop below 1, even where a single picture does not fit, and without a region
  // the count stays. The huge counts rule out a search that steps down one unit at a time.
  const Case cases[] = {
      {"fits", {true, 3, 1, 0.4, 0}, StackCount::kUnits, SquareRegion(), 3},
      {"one too many", {true, 4, 1, 0.4, 0}, StackCount::kUnits, SquareRegion(), 3},
      {"across", {true, 1, 9, 0, 0.3}, StackCount::kUnitsCross, SquareRegion(), 4},
      {"no region", {true, 9, 1, 4, 0}, StackCount::kUnits, {}, 9},
      {"no picture fits", {true, 5, 1, 0.4, 0}, StackCount::kUnits, SquareRegion(0.1), 1},
      {"a huge count", {true, kHuge, 1, 0.4, 0}, StackCount::kUnits, SquareRegion(), 3},
      {"without a pitch", {true, kHuge, 2, 0, 5}, StackCount::kUnits, SquareRegion(), 1},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    EXPECT_EQ(ReduceStackToFit(c.grid, c.reduced, c.region, 1, placement), c.count);
  }
}

TEST(RigFit, HugeRigsListTheirFirstMachines) {
  const StackGrid grid{true, kHuge, kHuge, 0.5, 0.5};
  // The product of the two counts is far beyond 32 bits, so the list has to be capped before
  // anything is allocated for it.
  EXPECT_EQ(SolveStackUnitShifts(grid, {}, false, 1, {}).size(), kMostUnitShifts);
  EXPECT_FALSE(TiledFootprintFits(grid, SquareRegion(), 1));
}

TEST(RigFit, OutlinesOfTheCommonLimit) {
  // The square is 2 wide, so copies 1 apart still overlap and copies 2.2 apart do not.
  const std::vector<Point2> apart = {{-0.5, 0}, {0.5, 0}}, too_far = {{-1.1, 0}, {1.1, 0}};
  EXPECT_EQ(RigShiftLimitOutlines(SquareRegion(), apart).size(), 1u);
  EXPECT_TRUE(RigShiftLimitOutlines(SquareRegion(), too_far).empty());
  EXPECT_TRUE(RigShiftLimitOutlines(SquareRegion(), {}).empty());
  // A concave region yields one moved copy per offset instead of a single common outline. The copy
  // moves against its offset: corner -1 less 0.5 gives -1.5.
  const auto each = RigShiftLimitOutlines(LRegion(), apart);
  ASSERT_EQ(each.size(), 2u);
  EXPECT_EQ(each[1][0], (Point2{-1.5, -1}));
}

}  // namespace
}  // namespace kavel
