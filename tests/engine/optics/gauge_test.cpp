/*
 * Checks the throw ratio gauge: which lens bars it shows, how far its axis reaches, how the bars
 * stack, and what dragging or picking a bar does to the ratio. The bars come from lens windows, in
 * which a bound that is not positive counts as missing. Ratios are compared on a logarithmic axis,
 * so middles are geometric means and pixel distances are ratios.
 */
#include "engine/optics/gauge.h"

#include <gtest/gtest.h>

#include <cmath>

namespace kavel {
namespace {

using Windows = std::vector<LensThrowWindow>;

LensThrowWindow Window(std::int32_t lens, double low, double high, std::int32_t fit = 0) {
  return {.lens_id = lens, .tr_min = low, .tr_max = high, .fit = fit};
}

TEST(Gauge, AxisHoldsTheBarsAndTheRatio) {
  const Windows zooms = {Window(1, 1, 1.5), Window(2, 2, 3)};
  // Without bars or a given range the axis runs from half to twice the ratio, so 2 gives 1 to 4. A
  // custom range of 0.5 to 0.8 is stretched to 2 to keep the ratio on the axis. A single fixed
  // lens has no extent and falls back to half and twice. A ratio of -1 is replaced by 0.001, which
  // gives 0.0005 to 0.002.
  const struct {
    const char* what;
    Windows windows;
    GaugeRequest request;
    double axis_min, axis_max;
  } cases[] = {
      {"around the ratio", {}, {.tr = 2}, 1, 4},
      {"custom range",
       {},
       {.tr = 2, .custom_bounds = true, .fallback_lo = 0.5, .fallback_hi = 0.8},
       0.5,
       2},
      {"half a custom range", {}, {.tr = 2, .custom_bounds = true, .fallback_hi = 3}, 1, 3},
      {"given range", {}, {.tr = 2, .fallback_lo = 1.5, .fallback_hi = 2.5}, 1.5, 2.5},
      {"bars", zooms, {.tr = 1.2}, 1, 3},
      {"bars and a ratio beyond", zooms, {.tr = 5}, 1, 5},
      {"one fixed lens", {Window(1, 2, 2)}, {.tr = 2}, 1, 4},
      {"no ratio", {}, {.tr = -1}, 0.0005, 0.002},
  };
  for (const auto& c : cases) {
    const GaugeWindowSet set = CollectGaugeWindows(c.windows, c.request);
    EXPECT_DOUBLE_EQ(set.axis_min, c.axis_min) << c.what;
    EXPECT_DOUBLE_EQ(set.axis_max, c.axis_max) << c.what;
  }
}

TEST(Gauge, ShowsOneBarForEachLensWithABound) {
  // Lens 1 has no bound and gets no bar, while lens 3 keeps one for its single bound. With two
  // entries allowed, lens 4 no longer fits.
  Windows windows = {Window(1, 0, 0), Window(2, 1, 2), Window(3, -1, 2), Window(4, 3, 4)};
  windows[3].commercial_min = 5;
  windows[3].commercial_max = 2.5;
  const GaugeWindowSet limited = CollectGaugeWindows(windows, {.tr = 2, .max_entries = 2});
  ASSERT_EQ(limited.entries.size(), 2u);
  // The index refers to the windows passed in, not to the list of bars, so the skipped lens 1
  // still counts.
  EXPECT_EQ(limited.entries[0].window_index, 1);
  EXPECT_EQ(limited.entries[1].window_index, 2);

  GaugeRequest locked{.tr = 2, .active_lens_id = 4, .lens_locked = true};
  const GaugeWindowSet commercial = CollectGaugeWindows(windows, locked);
  ASSERT_EQ(commercial.entries.size(), 1u);
  EXPECT_TRUE(commercial.entries[0].active);
  // The catalogue range was stored as 5 to 2.5 and comes out in ascending order. A locked lens
  // uses it until the formula range is asked for below.
  EXPECT_EQ(commercial.entries[0].tr_min, 2.5);
  EXPECT_EQ(commercial.entries[0].tr_max, 5);
  locked.use_formula_range = true;
  EXPECT_EQ(CollectGaugeWindows(windows, locked).entries[0].tr_min, 3);
}

TEST(Gauge, StacksBarsOfAboutTheSameStartByRank) {
  using Order = std::vector<std::int32_t>;
  EXPECT_EQ(GaugeBarOrder({Window(1, 1, 2)}), Order{});
  // The result lists positions in the input. Bars 2 and 4 are identical and keep their order, bar
  // 1 starts slightly later at 1.015 with a higher fit, and bar 0 starts at 2 and comes last.
  EXPECT_EQ(GaugeBarOrder({Window(1, 2, 3), Window(2, 1.015, 2, 1), Window(3, 1, 3, 0),
                           Window(4, 0, 1, 0), Window(5, 1, 3, 0)}),
            (Order{3, 2, 4, 1, 0}));
}

TEST(Gauge, BarOfOneBoundIsAPoint) {
  EXPECT_EQ(WindowPositiveRange(Window(1, -1, 2)), (RatioSpan{2, 2}));
  EXPECT_EQ(WindowPositiveRange(Window(1, 1.5, 0)), (RatioSpan{1.5, 1.5}));
  EXPECT_EQ(WindowPositiveRange(Window(1, 0, -1)), std::nullopt);
  EXPECT_TRUE(IsPointWindow(Window(1, -1, 2)));
  EXPECT_FALSE(IsPointWindow(Window(1, 0, 0)));
  EXPECT_FALSE(IsPointWindow(Window(1, 1, 1.001)));
}

TEST(Gauge, SnapsToFixedLensesThatNothingElseCovers) {
  const GaugeAxis axis{1, 4, 400};
  const double pixel = std::log(4) / 400;
  // Moves a ratio by a number of pixels along the axis. One pixel is ln(4) / 400, so five pixels
  // from 2 lead to about 2.035.
  const auto beside = [&](double ratio, double pixels) { return ratio * std::exp(pixels * pixel); };
  const Windows fixed = {Window(1, 2, 2), Window(2, 0, 2.05), Window(3, 3, 3)};
  const Windows covered = {Window(1, 2, 2), Window(2, 1.5, 3)};
  EXPECT_EQ(SnapToFixedLensRatio({Window(1, 2, 2)}, beside(2, 5), axis, 6), 2);
  EXPECT_EQ(SnapToFixedLensRatio({Window(1, 2, 2)}, beside(2, 7), axis, 6), beside(2, 7));
  // Ratio 2 is a fixed lens here, but the zoom from 1.5 to 3 covers it too, so there is nothing to
  // snap for.
  EXPECT_EQ(SnapToFixedLensRatio(covered, beside(2, 1), axis, 6), beside(2, 1));
  // Both 2 and 2.05 are within 100 pixels. The nearer one wins, about 1.4 pixels away against 5.7.
  EXPECT_EQ(SnapToFixedLensRatio(fixed, 2.04, axis, 100), 2.05);
  // An axis without extent has no pixel scale, so the ratio comes back unchanged.
  EXPECT_EQ(SnapToFixedLensRatio(fixed, 2.04, {2, 2, 400}, 100), 2.04);
  EXPECT_EQ(SnapToFixedLensRatio(fixed, -1, axis, 6), -1);
}

TEST(Gauge, PickingABarMovesToTheMiddleOfItsLens) {
  // The current ratio is 1.5. The lens from 4 to 9 does not reach it, so the ratio moves to sqrt(4
  // * 9) = 6. Picking a different lens moves to the middle, sqrt(1 * 4) = 2, even though that lens
  // covers 1.5. A lens id of 0 changes nothing.
  const struct {
    const char* what;
    LensThrowWindow window;
    std::int32_t current;
    GaugeRetarget retarget;
  } cases[] = {{"current covers", Window(1, 1, 4), 1, {}},
               {"current does not cover", Window(1, 4, 9), 1, {true, 6, false, false}},
               {"another lens", Window(1, 1, 4), 2, {true, 2, true, true}},
               {"no lens", Window(0, 1, 4), 2, {}}};
  for (const auto& c : cases) {
    const GaugeRetarget retarget = RetargetThrowRatioToLens(c.window, c.current, 1.5);
    EXPECT_EQ(retarget.move_tr, c.retarget.move_tr) << c.what;
    EXPECT_EQ(retarget.tr, c.retarget.tr) << c.what;
    EXPECT_EQ(retarget.switch_lens, c.retarget.switch_lens) << c.what;
    EXPECT_EQ(retarget.is_auto_switch, c.retarget.is_auto_switch) << c.what;
  }
}

TEST(Gauge, RatioIsFreeInTheModesThatLeaveItSo) {
  EXPECT_TRUE(ThrowRatioDiffers(kModeDistance, 1.5, 1.4));
  EXPECT_FALSE(ThrowRatioDiffers(kModeDistance, 1.5, 1.5 + 1e-10));
  // A first ratio of 0.001 counts as no ratio at all, so it does not differ from anything.
  EXPECT_FALSE(ThrowRatioDiffers(kModeWidth, 0.001, 1.5));
  EXPECT_FALSE(ThrowRatioDiffers(kModePixel, 1.5, 1.4));
  EXPECT_FALSE(TrEditable(kModeWidth, kAttributeScale));
  EXPECT_TRUE(TrEditable(kModeDistance, kAttributeScale));
  EXPECT_TRUE(TrEditable(kModeWidth, kViewportGauge));
  EXPECT_FALSE(TrEditable(kModeLux, kViewportGauge));
}

TEST(Gauge, CountTellsCoverageAndMounting) {
  EXPECT_EQ(CoverageState(-1), 0);
  EXPECT_EQ(CoverageState(1), 1);
  EXPECT_EQ(CoverageState(7), 2);
  // A count of -1 means nothing was counted and passes as mounted. A count of 0 needs the flag in
  // the first argument.
  EXPECT_TRUE(LensMounted(false, -1));
  EXPECT_FALSE(LensMounted(false, 0));
  EXPECT_TRUE(LensMounted(true, 0));
}

}  // namespace
}  // namespace kavel
