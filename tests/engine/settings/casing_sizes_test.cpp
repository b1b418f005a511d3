/*
 * Checks that clamping casing sizes leaves usable values exactly as they are and replaces only
 * those out of range.
 */
#include "engine/settings/casing_sizes.h"

#include <gtest/gtest.h>

#include <cmath>

namespace kavel {
namespace {

TEST(CasingSizes, AreClampedOnlyOutOfRange) {
  const CasingParametersCm usual = {
      {.Width = 80, .Height = 40, .Depth = 110, .LensOffsetX = 12.34, .LensOffsetY = -3.21},
      {.Type = kLensBent90,
       .Diameter = 14.7,
       .L1 = 16.1,
       .L2 = 22.3,
       .L3 = 18.9,
       .RotationDeg = 30}};
  CasingParametersCm casing = usual;
  ClampBodyAndLensCm(casing);
  EXPECT_EQ(casing, usual) << "to the bit";

  casing.Body.Width = -5;
  // Comparisons with NaN are false, so a plain test against two bounds would let it through.
  casing.Lens.L2 = NAN;
  ClampBodyAndLensCm(casing);
  EXPECT_GT(casing.Body.Width, 0);
  EXPECT_GT(casing.Lens.L2, 0);
  EXPECT_EQ(casing.Body.Height, 40);
}

}  // namespace
}  // namespace kavel
