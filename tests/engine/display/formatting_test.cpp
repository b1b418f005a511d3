/*
 * Checks the helpers that turn values into what a user sees: number texts, image ratios, axis
 * ticks, lens colours and the range of a luma display. They are independent functions, so most
 * tests run through a table of inputs and results, chosen near the limits where a rule changes or
 * an input stops making sense.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/display/colours.h"
#include "engine/display/image_ratio.h"
#include "engine/display/numbers.h"
#include "engine/display/scale_ticks.h"
#include "engine/optics/lens_windows.h"

namespace kavel {
namespace {

TEST(Numbers, GetTheDecimalsThatTheirSizeMakesUseful) {
  // Decimals follow the value before rounding: 9.999 is below 10 and gets two, which gives
  // "10.00". Trimming keeps one decimal, so 2.000 becomes "2.0", but leaves the zeros of "100"
  // alone. A negative precision acts as 0.
  const struct {
    std::int32_t style, precision;
    bool trim;
    double value;
    const char* text;
  } cases[] = {
      {0, 9, true, 9.999, "10.00"}, {0, 0, false, 99.96, "100.0"}, {0, 0, false, 123.4, "123"},
      {1, 0, false, 0.5, "0.50"},   {1, 0, false, 9.94, "9.9"},    {1, 0, false, 10, "10"},
      {2, 0, true, 1.5, "1.500"},   {3, 3, true, 1.5, "1.5"},      {3, 3, true, 2, "2.0"},
      {3, 0, true, 100, "100"},     {3, -4, false, 2.6, "3"},      {-1, 2, false, 1, "1.00"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(FormatNumber(NumberStyle{c.style}, c.precision, c.trim, c.value), c.text) << c.value;
  }
  // The text is cut at 63 characters. 2^203 has 62 digits, so the point is the last character that
  // fits.
  EXPECT_EQ(FormatNumber(kGivenDecimals, 2'000'000'000, false, 0.5).size(), 63u);
  EXPECT_EQ(FormatNumber(kGivenDecimals, 2, true, 0x1p203).back(),
            '.');  // truncated right after the point
}

TEST(Numbers, NameTheUnitOfAnIlluminance) {
  const struct {
    double lux;
    const char* text;
  } cases[] = {{99.94, "99.9 lux"}, {100, "100 lux"}, {9999, "9999 lux"}, {12345, "12.3 klux"}};
  // Large values are divided by 1000 and get the decimals of the smaller number: 12345 becomes
  // 12.345 and then "12.3".
  for (const auto& c : cases) EXPECT_EQ(FormatLux(c.lux), c.text);
}

TEST(ImageRatio, PrefersTheGivenRatioToThatOfThePixels) {
  const struct {
    std::int32_t w, h;
    bool prefer;
    double rw, rh;
    const char* text;
  } cases[] = {{1920, 1200, true, 0, 0, "16:10"},
               {1920, 1200, false, 0, 0, "8:5"},
               {1920, 1080, true, 0, 0, "16:9"},
               {1920, 1080, false, 4, 3, "4:3"},
               {1920, 1080, false, 4, 0.4, "16:9"},
               {0, 0, false, 0, 0, ""},
               {0, 5, false, 4, -3, ""},
               {0, 0, false, 1e99, 1, "2147483647:1"}};
  // The pixels 1920 x 1200 reduce to 8:5, which the flag turns into the customary 16:10. A given
  // 4:3 wins over the pixels, but 4:0.4 is not usable and the pixels decide. Huge parts are
  // limited to the largest 32-bit integer.
  for (const auto& c : cases) EXPECT_EQ(ImageRatioText(c.w, c.h, c.prefer, c.rw, c.rh), c.text);
}

void ExpectTicks(const std::vector<double>& ticks, const std::vector<double>& expected) {
  ASSERT_EQ(ticks.size(), expected.size());
  for (std::size_t i = 0; i < ticks.size(); ++i) EXPECT_NEAR(ticks[i], expected[i], 1e-12);
}

TEST(ScaleTicks, AreEvenOnShortScalesAndLogarithmicOnLongOnes) {
  const struct {
    double lo, hi;
    std::vector<double> ticks;
    double step;
    std::int32_t decimals;
  } cases[] = {
      {1, 2, {1, 1.2, 1.4, 1.6, 1.8, 2}, 0.2, 1},
      {0.8, 1.1, {0.8, 0.85, 0.9, 0.95, 1, 1.05, 1.1}, 0.05, 2},
      {20, 55, {20, 25, 30, 35, 40, 45, 50, 55}, 5, 1},
      {1, 10, {1, 1, 2, 3, 5, 7, 10, 10}, 0, 0},
      {0.5, 10, {0.5, 0.5, 0.7, 1, 2, 3, 5, 7, 10, 10}, 0, 0},
      {0, 1, {0, 1}, 0, 0},
  };
  // A logarithmic axis lists both ends besides the round values, so an end that is round itself
  // appears twice, as 1 and 10 do. Its step of 0 marks uneven ticks. A scale from 0 has no
  // logarithm and keeps only its ends.
  for (const auto& c : cases) {
    const AxisTicks axis = ScaleTicks(c.lo, c.hi);
    ExpectTicks(axis.ticks, c.ticks);
    EXPECT_NEAR(axis.step, c.step, 1e-12) << c.lo;
    EXPECT_EQ(axis.decimals, c.decimals) << c.lo;
  }
}

TEST(ScaleTicks, EndWhereTheStepsVanishBesideTheValues) {
  // Doubles near 1e17 lie 16 apart, so adding a smaller step changes nothing, and a loop that
  // waits for the upper end would not finish.
  EXPECT_LE(LinearAxisTicks(1e17, 1e17 + 16).ticks.size(), 10u);
  EXPECT_TRUE(LogAxisTicks(0.5, 0.5).empty());
  EXPECT_TRUE(LogAxisTicks(1, std::numeric_limits<double>::infinity()).empty());
  EXPECT_EQ(LinearAxisTicks(2, 1).step, 0);
}

void ExpectColour(const Rgb& colour, const Rgb& expected) {
  EXPECT_NEAR(colour.r, expected.r, 1e-9);
  EXPECT_NEAR(colour.g, expected.g, 1e-9);
  EXPECT_NEAR(colour.b, expected.b, 1e-9);
}

TEST(Colours, FollowTheThrowRatioByItsLogarithm) {
  const Rgb blue = {0.26, 0.45, 0.95}, red = {0.9, 0.3, 0.3};
  // The scale runs from 0.3 to 15, a factor of 50. Ratios outside it take the colour of the nearer
  // end, as do zero and negative ones, which have no logarithm.
  for (const double ratio : {-1.0, 0.0, 0.3}) ExpectColour(ThrowRatioSpectralColor(ratio), blue);
  for (const double ratio : {15.0, 100.0}) ExpectColour(ThrowRatioSpectralColor(ratio), red);
  // The square root of 50 is half of the way in logarithms, so a ratio of about 2.12 gets the
  // middle colour.
  ExpectColour(ThrowRatioSpectralColor(0.3 * std::sqrt(50)), {0.45, 0.8, 0.45});
  // Halfway between the last two stops.
  ExpectColour(ThrowRatioSpectralColor(0.3 * std::pow(50, 0.86)), {0.925, 0.49, 0.29});
}

TEST(Colours, DimLensesThatAreNotActiveAndLiftTheHighlightedOne) {
  const double tr = 0.3;
  ExpectColour(ThrowRatioColourDimmed(true, false, tr, tr, 0), {0.26, 0.45, 0.95});
  // The first flag gives the full colour. The second alone gives 0.8 of it, as 0.26 becomes 0.208,
  // and neither gives 0.45 of it, as 0.26 becomes 0.117.
  ExpectColour(ThrowRatioColourDimmed(false, true, tr, 0, -1), {0.208, 0.36, 0.76});
  ExpectColour(ThrowRatioColourDimmed(false, false, 0, tr, 0), {0.117, 0.2025, 0.4275});
  // 0.45 + 0.55 x 0.6 = 0.78 of the colour, then 35 % of the way to white.
  ExpectColour(ThrowRatioColourDimmed(false, false, tr, tr, 7), {0.48182, 0.57815, 0.83165});
  // The middle is geometric, in keeping with the logarithmic colours: the root of 1 x 4 is 2, not
  // 2.5.
  EXPECT_NEAR(LensWindowMidTr(1, 4), 2, 1e-12);
}

TEST(Colours, LumaRangeIsNeverEmpty) {
  const struct {
    bool on;
    double custom, lower, standard, hi;
  } cases[] = {{true, 80, 5, 40, 80}, {true, 0, 50, 40, 51}, {false, 80, 5, 40, 40}};
  // The custom limit counts only when switched on and above zero. In the second case the upper
  // limit would fall below the lower one of 50, so it is raised to 51.
  for (const auto& c : cases) {
    const LumaDisplayLimits range = LumaDisplayRange(c.on, c.custom, c.lower, c.standard);
    EXPECT_EQ(range.lo, c.lower);
    EXPECT_EQ(range.hi, c.hi);
  }
}

}  // namespace
}  // namespace kavel
