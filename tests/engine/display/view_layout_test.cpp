// The layouts behind a projector's overlays: icons, the dock, the inset and picks on the gauge.
#include <gtest/gtest.h>

#include <cmath>

#include "engine/display/gauge_picking.h"
#include "engine/display/icon_spreading.h"
#include "engine/display/shift_inset.h"

namespace kavel {
namespace {

// An empty anchor fails here before it is dereferenced, but the assertion leaves only this helper
// and the calling test goes on.
void ExpectAt(const HudAnchor& anchor, double x, double y) {
  ASSERT_TRUE(anchor);
  EXPECT_NEAR(anchor->x, x, 1e-9);
  EXPECT_NEAR(anchor->y, y, 1e-9);
}

TEST(IconSpreading, FourIconsAtOnePointFanOut) {
  const Point2 p = {100, 200};
  // Crowded icons move by 42 pixels, which is 1.5 times the size of 28. The target keeps its place
  // and the others go up, down and left.
  const HandleAnchors spread = SpreadHudIcons({p, p, p, p}, 28);
  ExpectAt(spread.target, 100, 200);
  ExpectAt(spread.bank, 100, 158);
  ExpectAt(spread.width, 100, 242);
  ExpectAt(spread.axis_centre, 58, 200);
}

TEST(IconSpreading, TheWidthIconGoesAcrossTheAxisAndAwayFromTheBankIcon) {
  const Point2 target = {0, 0};
  const Point2 below = {0, 100};
  // The axis runs down from the target, so the width icon moves sideways. On the right it would be
  // 18 pixels from the bank icon at 60, which is why the second call sends it left.
  ExpectAt(SpreadHudIcons({target, std::nullopt, target, below}, 28).width, 42, 0);
  ExpectAt(SpreadHudIcons({target, Point2{60, 0}, target, below}, 28).width, -42, 0);
}

TEST(IconSpreading, OnlyCrowdedAnchorsMove) {
  // The distance of exactly 42 is enough, while 41.9 is not and gets pushed out to -42. With right
  // and left taken, the second anchor at the origin goes down. The empty entry keeps its index.
  const HudAnchor anchors[] = {std::nullopt, Point2{0, 0}, Point2{42, 0}, Point2{-41.9, 0},
                               Point2{0, 0}};
  const std::vector<HudAnchor> spread = SpreadAnchors(anchors, {}, 42);
  EXPECT_FALSE(spread[0]);
  ExpectAt(spread[2], 42, 0);
  ExpectAt(spread[3], -42, 0);
  ExpectAt(spread[4], 0, 42);
  // Thirty anchors on one point are more than can be spread, and the last one stays where it was.
  ExpectAt(SpreadAnchors(std::vector<HudAnchor>(30, Point2{5, 5}), {}, 42).back(), 5, 5);
}

TEST(HudDock, OnePanelSitsInTheBottomLeftCorner) {
  const HudDock dock = HudDockLayout({0, 0, 1920, 1080}, 1, {});
  // The panel reaches 64.6 to each side of its centre, from 12 to 141.2, and 121.6 above it,
  // because 57 pixels lie on top of the half width.
  ExpectAt(dock.anchor, 12, 851.8);
  ExpectAt(HudPanelPlacement(dock, 0).centre, 76.6, 973.4);
  EXPECT_EQ(dock.size, 76);
  ExpectAt(Point2{HudDockBounds(dock).x1, HudDockBounds(dock).y0}, 141.2, 851.8);
}

TEST(HudDock, PanelsGrowAwayFromTheCornerInAtMostThreeRows) {
  const HudDock top_right = HudDockLayout({0, 0, 1920, 1080}, 11, {.position = {1, 0}});
  EXPECT_EQ(top_right.columns, 10);
  // Panel 1 stands left of panel 0 by 129.2 plus a gap of 6. Panel 10 starts the second row, 198.2
  // lower.
  ExpectAt(HudPanelPlacement(top_right, 1).centre, 1908 - 64.6 - 135.2, 40 + 57 + 64.6);
  ExpectAt(HudPanelPlacement(top_right, 10).centre, 1908 - 64.6, 40 + 57 + 64.6 + 198.2);

  // Three columns would need four rows for twelve panels, so the limit of three rows forces a
  // fourth column.
  const HudDock narrow = HudDockLayout({0, 0, 230, 1080}, 12, {});  // room for three columns
  EXPECT_EQ(narrow.columns, 4);
  EXPECT_EQ(narrow.size, 34);
  // The frame is smaller than its margins, so the left and top margins decide.
  ExpectAt(HudDockLayout({0, 0, 3, 2}, 0, {.position = {1, 1}}).anchor, 12, 40);
}

TEST(ShiftInset, CentresTheRegionAndShrinksItOnlyOnRequest) {
  // The region spans 3 by 3 units around (0, 1). At 100 pixels per unit with y pointing up, its
  // origin lies 100 pixels below the panel's centre, at (400, 400).
  const ShiftRegion region = {.polygon = {{-1.5, 1}, {0, -0.5}, {1.5, 1}, {0, 2.5}}, .aspect = 0.5};
  const HudPanel panel = {.centre = {400, 300}, .size = 100};
  const ShiftInset inset = *ShiftInsetMapping(region, panel, false);
  ExpectAt(inset.offset, 400, 400);
  EXPECT_EQ(inset.mean_radius, 150);
  ExpectAt(inset.ToRegion({450, 350}), 0.5, 0.5);
  // The picture is one unit wide and, by the aspect, half a unit high, around (410, 380).
  EXPECT_EQ(inset.PictureAt({0.1, 0.2}), (ScreenBox{360, 355, 460, 405}));
  // Shrinking fits the 3 units into 170 pixels.
  EXPECT_NEAR(ShiftInsetMapping(region, panel, true)->scale, 170 / 3.0, 1e-9);
  EXPECT_FALSE(ShiftInsetMapping({}, panel, true));
  EXPECT_FALSE(ShiftInsetMapping({.polygon = {{0, 0}, {std::nan(""), 1}}}, panel, true));
}

TEST(ShiftInset, TheToolbarSpansTheInset) {
  const InsetToolbar toolbar = InsetToolbarLayout(true, {100, 300}, 70, 22);
  EXPECT_EQ(toolbar.IconBox(0), (ScreenBox{29, 204, 51, 226}));
  EXPECT_EQ(toolbar.IconBox(4), (ScreenBox{149, 204, 171, 226}));
  EXPECT_EQ(toolbar.band, (ScreenBox{30, 181, 170, 202}));
  EXPECT_EQ(toolbar.panel, (ScreenBox{26, 178, 174, 374}));
  // The icons stand 30 pixels apart, so slot 1 covers 59 to 81, and 55 falls in the gap after slot
  // 0.
  EXPECT_EQ(toolbar.SlotAt({60, 210}), 1);
  EXPECT_FALSE(toolbar.SlotAt({55, 210}));
}

// From 0.5 at x = 100 to 2 at x = 300, or the same upwards.
TrGaugeCache Gauge(bool horizontal) {
  TrGaugeCache gauge = {.valid = true, .horizontal = horizontal, .axis_min = 0.5, .axis_max = 2};
  // Boxes are written as along and across, then turned for the upright gauge, so both directions
  // share one set of numbers.
  const auto box = [&](const ScreenBox& along) { return InGaugeAxes(gauge, along); };
  gauge.bars = box({100, 10, 300, 36});
  gauge.slots = {{.lens_id = 1, .box = box({100, 10, 150, 14})},
                 {.lens_id = 2, .box = box({120, 15, 180, 19})},
                 {.lens_id = 3, .box = box({198.5, 20, 201.5, 36}), .fixed_ratio = true}};
  gauge.windows = {{.lens_id = 3, .tr_min = 1, .tr_max = 1}};
  return gauge;
}

TEST(GaugePicking, FindsTheNearestBar) {
  // At 14.5 the first two bars are equally near and the later one wins. The zoom bars are hit from
  // 2 pixels away but not from 3, while the thin fixed bar is still hit from 3 and missed from
  // 5.5.
  const struct {
    Point2 along_and_across;
    std::int32_t lens;
  } cases[] = {{{130, 14}, 1}, {{130, 14.5}, 2}, {{110, 16}, 1},   {{110, 17}, 0},
               {{181, 17}, 2}, {{183, 17}, 0},   {{204.5, 28}, 3}, {{207, 28}, 0}};
  for (const bool horizontal : {true, false}) {
    const TrGaugeCache gauge = Gauge(horizontal);
    for (const auto& c : cases) {
      const TrGaugeSlot* bar = GaugeWindowAt(gauge, InGaugeAxes(gauge, c.along_and_across));
      EXPECT_EQ(bar == nullptr ? 0 : bar->lens_id, c.lens) << &c - cases;
    }
  }
}

TEST(GaugePicking, RatiosAreLogarithmicAndSnapToAFixedLens) {
  const TrGaugeCache gauge = Gauge(true);
  EXPECT_EQ(GaugeRatioAt(gauge, 0), 0.5);
  EXPECT_NEAR(GaugeRatioAt(gauge, 200), 1, 1e-12);
  EXPECT_EQ(GaugeRatioAt(gauge, 900), 2);
  // On the upright gauge the largest ratio is at the top.
  EXPECT_EQ(GaugeRatioAt(Gauge(false), 0), 2);
  // The fixed lens sits at 200. A pick 5 pixels away reads about 1.035 and snaps to 1, whereas 7
  // pixels away it stays as read.
  EXPECT_EQ(SnapGaugeRatio(gauge, GaugeRatioAt(gauge, 205)), 1);
  EXPECT_GT(SnapGaugeRatio(gauge, GaugeRatioAt(gauge, 207)), 1);
}

}  // namespace
}  // namespace kavel
