/*
 * Checks the text of the lux readout and the placement of the readout and the legend against
 * hand-computed values. Readings become lines of text, and points, sizes and a view become boxes.
 */
#include <gtest/gtest.h>

#include "engine/luma/lux_reading.h"
#include "engine/luma/screen_layout.h"

namespace kavel {
namespace {

using Lines = std::vector<std::string>;

TEST(Readout, ListsTheProjectorsAfterTheirTotal) {
  const LuxReading two = {300.26, {{"A", 200.26, 1234, 1.5}, {"B", 100, 50, 0}}};
  // Distances come in hundredths of a metre, so 1234 prints as 12.34 m. B has a pixel size of 0,
  // so that part of its line is left out.
  EXPECT_EQ(FormatReadoutLines(two, {true, true, true}),
            (Lines{"Total: 300.3 lux (2 projectors)", "200.3 lux | 12.34 m | 1.50 mm/px",
                   "100.0 lux | 0.50 m"}));
  EXPECT_EQ(FormatReadoutLines(two, {false, false, true}), Lines{"1.50 mm/px"});
  EXPECT_EQ(FormatReadoutLines(two, {false, false, false}), Lines{});
  EXPECT_EQ(FormatReadoutLines({}, {false, false, false}), Lines{"No projector lights this point"});
}

TEST(Readout, HangsBelowAndLeftOfItsAnchorInsideTheView) {
  const ScreenBox view = {0, 0, 800, 600};
  EXPECT_EQ(PlaceReadout(view, {400, 300}, {100, 40}), (ScreenBox{270, 330, 370, 370}));
  // Unclamped, the box would start at x 2000 - 30 - 100 = 1870 and y 590 + 30 = 620. Both are
  // pulled back until it ends at 800 and 600.
  EXPECT_EQ(PlaceReadout(view, {2000, 590}, {100, 40}), (ScreenBox{700, 560, 800, 600}));
  EXPECT_EQ(PlaceReadout(view, {400, 300}, {900, 700}), (ScreenBox{0, 0, 900, 700}));
  const Point2 obstacle[] = {{380, 100}, {500, 900}};
  EXPECT_EQ(ReadoutAnchor({400, 300}, obstacle), (Point2{380, 440}));
}

TEST(Legend, StaysAtTheMarginOfAViewThatIsTooSmall) {
  const LegendGeometry legend = LayOutLegend({0, 0, 100, 100}, {1, 1}, 4);
  EXPECT_EQ(legend.box, (ScreenBox{18, 12, 18 + 126, 12 + 272}));
  EXPECT_EQ(legend.bar, (ScreenBox{18, 36, 18 + 56, 36 + 240}));
}

}  // namespace
}  // namespace kavel
