#include "engine/pictures/colour_ramp.h"

#include <gtest/gtest.h>

#include <limits>

namespace kavel {
namespace {

TEST(ColourRamp, MixesNeighboursAndHoldsTheEnds) {
  const std::vector<Rgb> stops = {{0, 0, 0}, {1, 0.5, 0}, {0, 0.5, 1}};
  const struct {
    double t;
    Rgb colour;
  } cases[] = {{-1, {0, 0, 0}},
               {0.25, {0.5, 0.25, 0}},
               {0.5, {1, 0.5, 0}},
               {0.75, {0.5, 0.5, 0.5}},
               {1, {0, 0.5, 1}},
               {7, {0, 0.5, 1}},
               {std::numeric_limits<double>::quiet_NaN(), {0, 0, 0}}};
  for (const auto& c : cases) EXPECT_EQ(SampleColourStops(stops, c.t), c.colour) << c.t;
}

TEST(ColourRamp, TakesNoneAndOneStop) {
  EXPECT_EQ(SampleColourStops({}, 0.3), (Rgb{0.5, 0.5, 0.5}));
  EXPECT_EQ(SampleColourStops({{0.1, 0.2, 0.3}}, 0.7), (Rgb{0.1, 0.2, 0.3}));
}

}  // namespace
}  // namespace kavel
