/*
 * Checks how numbers become colours and how those colours cover a pixel. Stops lie evenly over 0
 * to 1, and blending turns a value into a position on them with lo and span. The colours of the
 * samples that count are averaged by weight, and the average is mixed into the pixel that is
 * already there.
 */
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

TEST(ColourRamp, SrgbBecomesLinear) {
  const struct {
    double srgb, linear;
  } cases[] = {{-1, 0}, {0.04045, 0.04045 / 12.92}, {0.5, 0.21404114}, {2, 1}};
  for (const auto& c : cases) EXPECT_NEAR(SrgbToLinear(c.srgb), c.linear, 1e-8) << c.srgb;
}

TEST(ColourRamp, SamplesCoverThePixelByTheirWeight) {
  const std::vector<Rgb> stops = {{0, 0, 0}, {1, 0.5, 0}};
  const RampBlending plain = {.stops = stops, .lo = 10, .span = 20};
  // A total weight of 256 covers the pixel fully and more adds nothing. In the third case 20 and
  // 30 give the mean colour (0.75, 0.375, 0) at half cover, so red is 0.4 + 0.375 = 0.775; the
  // value 0 and the weight -1 are skipped. Gamma is a plain power, 0.5 ^ 2.2 = 0.2176, and not the
  // curve of SrgbToLinear.
  const struct {
    std::vector<ValueSample> samples;
    RampBlending blending;
    float r, g, b;
  } cases[] = {
      {{{30, 512}}, plain, 1, 0.5, 0},
      {{{30, 128}}, plain, 0.9f, 0.65f, 0.4f},
      {{{20, 64}, {30, 64}, {0, 999}, {30, -1}}, plain, 0.775f, 0.5875f, 0.4f},
      {{{0, 256}}, {.stops = stops, .lo = 10, .span = 20, .keep_non_positive = true}, 0, 0, 0},
      {{{30, 256}}, {.stops = stops, .lo = 10, .span = 20, .gamma = true}, 1, 0.21763764f, 0},
      {{{30, 256}}, {.stops = stops, .lo = 10, .span = 20, .opacity = 0.5f}, 0.9f, 0.65f, 0.4f},
  };
  for (const auto& c : cases) {
    FloatPixel pixel = {0.8f, 0.8f, 0.8f};
    EXPECT_TRUE(BlendRampSamples(pixel, c.samples, c.blending));
    EXPECT_NEAR(pixel.r, c.r, 1e-6);
    EXPECT_NEAR(pixel.g, c.g, 1e-6);
    EXPECT_NEAR(pixel.b, c.b, 1e-6);
  }
  FloatPixel pixel = {0.8f, 0.8f, 0.8f};
  // With no sample that counts, the result is false and the pixel keeps its colour.
  EXPECT_FALSE(BlendRampSamples(pixel, std::vector<ValueSample>{{0, 256}, {30, 0}}, plain));
  EXPECT_FALSE(BlendRampSamples(pixel, {}, plain));
  EXPECT_EQ(pixel.r, 0.8f);
}

}  // namespace
}  // namespace kavel
