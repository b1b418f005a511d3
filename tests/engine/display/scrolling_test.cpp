/*
 * Checks the integer arithmetic of a scroll bar: thumb size, dragging, wheel steps and the rows in
 * view. The axis values are the view's end, the content's end, the start of the track and the
 * current offset, and the largest offset is content minus view.
 */
#include "engine/display/scrolling.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(Scrolling, TheThumbNeedsHiddenContentAndATrack) {
  EXPECT_FALSE((ScrollAxis{100, 100, 0, 0}.GetThumb()));
  EXPECT_FALSE((ScrollAxis{0, 100, -20, 0}.GetThumb()));
  // This track has 12 pixels, less than the shortest thumb of 26.
  EXPECT_FALSE((ScrollAxis{32, 100, 20, 0}.GetThumb()));

  const Thumb half = *ScrollAxis{220, 440, 20, 110}.GetThumb();
  EXPECT_EQ(std::tie(half.position, half.length), std::tuple(50, 100));
  // The thumb is held at its minimum of 26, and 1000 times the offset would not fit in 32 bits.
  const Thumb last = *ScrollAxis{1026, 26'000'000, 0, 26'000'000 - 1026}.GetThumb();
  EXPECT_EQ(std::tie(last.position, last.length), std::tuple(1000, 26)) << "no overflow";
}

TEST(Scrolling, AHeldThumbStaysAndAPressBesideItCentresIt) {
  const ScrollAxis axis = {220, 20'220, 20, 5'001};  // thumb 26 long at 43 of 174
  const ThumbDrag held = *ThumbDrag::Begin(axis, 20 + 50);
  // No movement returns the exact offset, whereas recomputing it from thumb position 43 would give
  // 4942.
  EXPECT_EQ(held.OffsetAfter(0), 5'001);
  EXPECT_EQ(held.OffsetAfter(44), 10'000);
  EXPECT_EQ(held.OffsetAfter(-1000), 0);
  // Centring puts the thumb at 100 - 13 = 87, half of its 174 pixels of travel.
  EXPECT_EQ(ThumbDrag::Begin(axis, 20 + 100)->OffsetAfter(0), 10'000);
  EXPECT_EQ(ThumbDrag::Begin(axis, 219)->OffsetAfter(0), 20'000);
}

TEST(Scrolling, TheWheelMovesTwoLinesPerNotchAndThreeNotchesAtMost) {
  EXPECT_EQ(WheelTravel(0, 360, 16), 96);
  EXPECT_EQ(WheelTravel(0, 600, 16), 96);
  EXPECT_EQ(WheelTravel(0, -60, 16), -16);
  // A non-zero first value replaces the wheel delta: -0.11 x 2 x 16 = -3.52, cut towards zero.
  EXPECT_EQ(WheelTravel(-0.11, 120, 16), -3);
}

TEST(Scrolling, RowsAreShownWithTheLeastMovement) {
  // The rows in view span 110 to 210, so first is 110 / 25 = 4 and the exclusive end is 8.4
  // rounded up to 9.
  const ScrollAxis axis = {120, 520, 20, 110};  // 20 rows of 25
  EXPECT_EQ(axis.OffsetShowing(125, 25), 110);
  EXPECT_EQ(axis.OffsetShowing(100, 25), 100);
  EXPECT_EQ(axis.OffsetShowing(200, 25), 125);
  EXPECT_EQ(axis.OffsetShowing(900, 25), 400);
  const RowRange rows = VisibleRows(axis, 25, 20);
  EXPECT_EQ(std::tie(rows.first, rows.end), std::tuple(4, 9));
}

}  // namespace
}  // namespace kavel
