/*
 * Checks the small functions that turn raw input into usable numbers and derive width, distance,
 * pixel size and lux from each other. Missing, negative or NaN input is raised to a floor that
 * depends on the kind of value, which keeps later divisions away from zero. Lengths are in scene
 * units, with the unit scale telling how many make a metre.
 */
#include "engine/optics/input_floors.h"

#include <gtest/gtest.h>

#include <cmath>

namespace kavel {
namespace {

TEST(InputFloors, RaiseEachKindOfValue) {
  // The floors for distance and width grow with the unit scale: 0.01 * 100 = 1 and 1e-4 * 100 =
  // 0.01. Those for pixel size and lux stay at 0.001 and 0.1. A scale of 0 or -1 is treated as 1.
  const struct {
    CalcModeIndex kind;
    double value, unit_scale, raised, floor;
  } cases[] = {{kModeDistance, 0.5, 100, 1, 1},  {kModeWidth, 0.005, 100, 0.01, 0.01},
               {kModeWidth, 5, 100, 5, 0.01},    {kModePixel, 0, 100, 0.001, 0.001},
               {kModeLux, 0, 100, 0.1, 0.1},     {kModeDistance, 0, 0, 0.01, 0.01},
               {kModeWidth, -1, -1, 1e-4, 1e-4}, {kModePixel, std::nan(""), 100, 0.001, 0.001}};
  for (const auto& c : cases) {
    const FlooredValue floored = FloorByKind(c.kind, c.value, c.unit_scale);
    EXPECT_EQ(floored.value, c.raised) << c.kind;
    EXPECT_EQ(floored.floor, c.floor) << c.kind;
  }
  EXPECT_EQ(PositiveOrMilli(-2).value, 0.001);
  EXPECT_FALSE(PositiveOrMilli(-2).was_positive);
  // The flag reports whether the input was above zero, not whether it reached 0.001.
  EXPECT_TRUE(PositiveOrMilli(1e-5).was_positive);
}

TEST(InputFloors, OrderThrowRatioRanges) {
  EXPECT_EQ(NormaliseRatioRange(0, 0), (RatioSpan{0.01, 0.01}));
  // A range given the wrong way round is not swapped: the upper end is raised to the lower one.
  EXPECT_EQ(NormaliseRatioRange(2, 1), (RatioSpan{2, 2}));
  EXPECT_EQ(ClampWithDefault(0, 0.01, 1.5), 0.01);
  EXPECT_EQ(ClampWithDefault(5, 0.01, 1.5), 1.5);
  // With crossed limits the lower one wins, so the result is 1 and not 0.8.
  EXPECT_EQ(ClampWithDefault(0.5, 1, 0.8), 1);
}

TEST(InputFloors, CustomOpticsHaveDefaults) {
  OpticsState state;
  // Each figure falls back on its own: matrix sizes to at least 1, lumens to 0, and the missing
  // ratio range to 0.01 to 1.5.
  SetCustomOptics(state, {1, 0, -5, 0, 0});
  EXPECT_EQ(state.matrix_h, 1);
  EXPECT_EQ(state.matrix_v, 1);
  EXPECT_EQ(state.lumens, 0);
  EXPECT_EQ(state.custom_tr_min, 0.01);
  EXPECT_EQ(state.custom_tr_max, 1.5);
  SetCustomOptics(state, {1920, 1080, 5000, 2, 1});
  EXPECT_EQ(state.matrix_h, 1920);
  // Unlike NormaliseRatioRange, custom optics do swap a reversed range, so 2 to 1 is stored as 1
  // to 2.
  EXPECT_EQ(state.custom_tr_min, 1);
  EXPECT_EQ(state.custom_tr_max, 2);
}

TEST(InputFloors, QuadPixelDriveHalvesThePixel) {
  // The first argument gives the direction: true divides the pixel size by 2, false multiplies it
  // by 2, so the two undo each other.
  EXPECT_EQ(ScaleForModeTwo(true, true, kModePixel, 3), 1.5);
  EXPECT_EQ(ScaleForModeTwo(false, true, kModePixel, 3), 6);
  EXPECT_EQ(ScaleForModeTwo(true, false, kModePixel, 3), 3);
  EXPECT_EQ(ScaleForModeTwo(true, true, kModeWidth, 3), 3);
  EXPECT_EQ(QuadPixelFactor(true, true, true), 2);
  EXPECT_EQ(QuadPixelFactor(true, true, false), 1);
}

TEST(InputFloors, DistancesFollowFromWidthAndRatio) {
  EXPECT_EQ(ScreenDistance(0, 300, 1.5, 0.001), 450);
  // A distance that is already known wins over 300 * 1.5 = 450.
  EXPECT_EQ(ScreenDistance(500, 300, 1.5, 0.001), 500);
  EXPECT_EQ(NominalThrowDistance(300, 1.5, 100), 450);
  EXPECT_EQ(NominalThrowDistance(0, 0, 100), 0.001 * 0.001);
}

TEST(InputFloors, RequestOfTheModeComesTrue) {
  const ModeValues current{300, 450, 2, 500};
  const ModeValues requested{150, 0, 4, 125};
  // Pixel size and distance scale with the width, and lux with the inverse of its square. Halving
  // the width from 300 to 150 halves 450 and 2 and multiplies 500 by four. A lux of 125 is a
  // quarter of 500, so the width doubles to 600. The distance request is 0 and leaves the current
  // values in place.
  const struct {
    CalcModeIndex mode;
    ModeTarget target;
  } cases[] = {{kModeWidth, {true, 150, 225, 1, 2000}},
               {kModeDistance, {false, 300, 450, 2, 500}},
               {kModePixel, {true, 600, 900, 4, 125}},
               {kModeLux, {true, 600, 900, 4, 125}}};
  for (const auto& c : cases) {
    const ModeTarget target = ComputeModeTarget(c.mode, current, requested, 100);
    EXPECT_EQ(target.applies, c.target.applies) << c.mode;
    EXPECT_EQ(target.requested_width, c.target.requested_width) << c.mode;
    EXPECT_EQ(target.distance, c.target.distance) << c.mode;
    EXPECT_EQ(target.pixel_mm, c.target.pixel_mm) << c.mode;
    EXPECT_EQ(target.lux, c.target.lux) << c.mode;
  }
  EXPECT_EQ(ComputeModeTarget(kModeLux, current, {}, 100).requested_width, 300);
  // The current pixel size is missing, so there is no factor to scale by and the width stays at
  // 300.
  EXPECT_EQ(ComputeModeTarget(kModePixel, {300, 450}, requested, 100).requested_width, 300);
  const ModeTarget without_width = ComputeModeTarget(kModeWidth, {0, 450, 2, 500}, {150}, 100);
  EXPECT_EQ(without_width.distance, 0);
  EXPECT_EQ(without_width.pixel_mm, 2);
  EXPECT_EQ(ComputeModeTarget(kModeWidth, current, {0}, 100).lux, 0);
}

TEST(InputFloors, NewDistanceChangesWidthOrRatio) {
  const WidthOrRatio width = SolveWidthOrRatio(kModeDistance, 300, 100, 0, 100);
  EXPECT_TRUE(width.valid && width.set_distance && !width.set_ratio);
  // The ratio of 0 is raised to 0.001 before the division.
  EXPECT_EQ(width.width, 300 / 0.001);
  EXPECT_EQ(width.distance, 300);
  const WidthOrRatio ratio = SolveWidthOrRatio(kModeLux, 300, 200, 9, 100);
  EXPECT_TRUE(ratio.valid && ratio.set_ratio && !ratio.set_distance);
  // In this mode the width is kept and the ratio follows as 300 / 200; the ratio of 9 passed in is
  // not used.
  EXPECT_EQ(ratio.throw_ratio, 1.5);
  EXPECT_EQ(ratio.distance, 0);
  EXPECT_FALSE(SolveWidthOrRatio(kModeWidth, 0.0009, 200, 1, 100).valid);
  EXPECT_FALSE(SolveWidthOrRatio(kModeWidth, std::nan(""), 200, 1, 100).valid);
}

TEST(InputFloors, TellARealChangeOfDistance) {
  // The relative change is (previous - value) / previous, so going from 200 to 300 gives -0.5. A
  // value of 0 is first raised to the floor of 1 and then equals the previous 1. Without a
  // previous distance there is nothing to divide by, and no change is reported.
  const struct {
    bool relative;
    double value, previous;
    RangeChange change;
  } cases[] = {{false, 300, 200, {true, 300, 0}},         {false, 0, 1, {false, 1, 0}},
               {false, 300, 300 + 1e-7, {false, 300, 0}}, {true, 300, 200, {true, 300, -0.5}},
               {true, 300, 0, {false, 300, 0}},           {true, 300, 300, {false, 300, 0}}};
  for (const auto& c : cases) {
    const RangeChange change = CheckRangeChange(c.relative, c.value, c.previous, 100);
    EXPECT_EQ(change.changed, c.change.changed) << c.value << " " << c.previous;
    EXPECT_EQ(change.value, c.change.value) << c.value << " " << c.previous;
    EXPECT_EQ(change.relative, c.change.relative) << c.value << " " << c.previous;
  }
}

}  // namespace
}  // namespace kavel
