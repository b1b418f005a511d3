/*
 * Prepares a gradient of two knots, given out of order, and samples it before, between and after
 * them, then makes its allocation and its preparation fail on demand.
 */
#include "host/pictures/gradient.h"

#include <gtest/gtest.h>

#include "host/system/faults.h"

namespace host {
namespace {

TEST(Gradient, BendsBetweenItsKnotsAndHoldsOutside) {
  const auto gradient = Gradient::Alloc();
  gradient->knots = {
      {.colour = {0, 0, 1}, .brightness = 0.5, .position = 0.8},
      {.colour = {1, 0, 0}, .position = 0.2, .bias = 0.25},
  };
  ASSERT_TRUE(gradient->InitRender(nullptr));
  EXPECT_EQ(gradient->ColourAt(-1), Vector(1, 0, 0));
  EXPECT_EQ(gradient->ColourAt(0.2), Vector(1, 0, 0));
  // A bias of 0.25 puts the even mix a quarter of the way along the 0.6 between the knots, at
  // 0.35: half of (1, 0, 0) plus half of (0, 0, 0.5).
  const Vector half = gradient->ColourAt(0.2 + 0.25 * 0.6);
  EXPECT_NEAR(half.x, 0.5, 1e-12);
  EXPECT_NEAR(half.z, 0.25, 1e-12);
  EXPECT_EQ(gradient->ColourAt(0.8), Vector(0, 0, 0.5));
  EXPECT_EQ(gradient->ColourAt(2), Vector(0, 0, 0.5));
}

TEST(Gradient, MayFailToBeMadeOrPrepared) {
  // Made before the faults are set, or there would be nothing to call InitRender on.
  const auto gradient = Gradient::Alloc();
  MakeFail(Fault::kGradient);
  MakeFail(Fault::kGradientRender);
  EXPECT_EQ(Gradient::Alloc(), nullptr);
  EXPECT_FALSE(gradient->InitRender(nullptr));
}

}  // namespace
}  // namespace host
