/*
 * Checks the pixel boxes a ratio gauge gets from a set of lens windows, a frame and a style. The
 * same two windows serve for the upright and the lying gauge, and each expected position follows
 * from a logarithmic scale along the bars. The last test covers the conditions under which no
 * valid gauge is returned.
 */
#include "engine/display/gauge_layout.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

// A fixed lens in the middle of the axis, which the zoom lens spans. The labels are 28 pixels wide.
const std::vector<LensThrowWindow> kWindows = {{.lens_id = 1, .tr_min = 2, .tr_max = 2},
                                               {.lens_id = 2, .tr_min = 1, .tr_max = 4}};
constexpr ScreenFrame kFrame = {0, 0, 1000, 500};

TEST(GaugeLayout, StandsUprightAtTheRightByDefault) {
  // The ratio 9 lies above the windows' range of 1 to 4, so its mark stops at the upper end of the
  // bars, 34.5.
  const TrGaugeCache gauge = LayoutTrGauge(kWindows, {.frame = kFrame, .tr = 9}, {});
  ASSERT_TRUE(gauge.valid);
  EXPECT_EQ(gauge.tick_labels, (std::vector<std::string>{"1.00", "2.00", "3.00"}));
  EXPECT_EQ(gauge.panel, (ScreenBox{923, 12.5, 988, 487.5}));
  EXPECT_EQ(gauge.grip, (ScreenBox{979, 478.5, 988, 487.5}));
  EXPECT_EQ(gauge.bars, (ScreenBox{964, 34.5, 985, 484.5}));
  ASSERT_EQ(gauge.slots.size(), 2u);
  // The zoom window comes second in the input but takes the first slot, over the full length of
  // the bars.
  EXPECT_EQ(gauge.slots[0].box, (ScreenBox{964, 34.5, 968, 484.5}));
  EXPECT_EQ(gauge.slots[1].box, (ScreenBox{969, 258, 985, 261}));
  EXPECT_TRUE(gauge.slots[1].fixed_ratio);
  EXPECT_EQ(gauge.tr_pos, 34.5);
  // This conversion does not clamp: 450 pixels cover two doublings, so 0.5 lies 225 pixels beyond
  // the end at 484.5.
  EXPECT_DOUBLE_EQ(TrGaugeAxisPosition(gauge, 0.5), 709.5);
}

TEST(GaugeLayout, LiesAtTheBottomOrWhereItWasPutInsideTheFrame) {
  GaugeStyle style{.horizontal = true, .thickness = 10, .length = 0.5};
  // The custom range of 0.5 to 8 is four doublings over 500 pixels, 125 each. The zoom window
  // starts at 263 + 125 = 388, and ratio 2 lies at 263 + 250 = 513.
  const GaugeView view{.frame = kFrame, .tr = 2, .custom_range = {0.5, 8}};
  const TrGaugeCache gauge = LayoutTrGauge(kWindows, view, style);
  EXPECT_EQ(gauge.panel, (ScreenBox{234, 425, 766, 488}));
  EXPECT_EQ(gauge.bars, (ScreenBox{263, 428, 763, 462}));
  EXPECT_EQ(gauge.label_line, 472);
  EXPECT_EQ(gauge.tr_label_y, 438.5);
  EXPECT_NEAR(gauge.slots.at(0).box.x0, 388, 1e-9);
  EXPECT_NEAR(gauge.tr_pos, 513, 1e-9);

  // The panel is 532 pixels wide and would run past the right edge from 900, so it is pushed back
  // to end at 998.
  style.position = Point2{0.9, 0};
  EXPECT_EQ(LayoutTrGauge(kWindows, view, style).panel, (ScreenBox{466, 2, 998, 65}));
}

TEST(GaugeLayout, NeedsTwoLensesARangeAndRoom) {
  EXPECT_FALSE(LayoutTrGauge({kWindows[1]}, {.frame = kFrame}, {}).valid);
  // Two windows without ratios do not make a gauge, even when a custom range is given.
  EXPECT_FALSE(LayoutTrGauge({{}, {}}, {.frame = kFrame, .custom_range = {0.8, 2}}, {}).valid);
  EXPECT_FALSE(LayoutTrGauge(kWindows, {.frame = {0, 0, 119, 500}}, {}).valid);
  const ScreenBox bars = LayoutTrGauge(kWindows, {.frame = {0, 0, 120, 120}}, {}).bars;
  EXPECT_EQ(bars.y1 - bars.y0, 90);
}

}  // namespace
}  // namespace kavel
