/*
 * Checks the exact text and numbers that a calculator table, two number-entry filters and a ratio
 * axis give. The table goes through a helper that flattens its rows, so one string comparison
 * covers order, values and blanks. The entry filters read the state of one text field, so the
 * order of calls on that field matters.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/display/calc_block.h"
#include "engine/display/number_entry.h"
#include "engine/display/tr_axis.h"
#include "tests/support/decimal_comma.h"

namespace kavel {
namespace {

// Writes one line per row with bars between the cells, so an empty needed value stays visible as a
// trailing bar.
std::string TableOf(const CalcBlockData& block) {
  std::string table;
  for (const auto& [label, scene, needed] : CalcBlockRows(block)) {
    table += std::string(label) + "|" + scene + "|" + needed + "\n";
  }
  return table;
}

TEST(CalcBlock, ListsTheGivenQuantityFirstInEveryLocale) {
  ExpectWithDecimalComma([] {
    // Going from 400 to 100 lux is a factor of 4, and its square root doubles distance, width and
    // pixel size: 3.00 m becomes 6.00 m.
    CalcBlockData block = {.mode = CalcMode::kLux,
                           .sw_cm = 200,
                           .pixel_mm = 1,
                           .lux = 400,
                           .lux_in = 100,
                           .l_cm = 300,
                           .sh_cm = 125};
    EXPECT_EQ(TableOf(block),
              "Illuminance|400 lux|100 lux\n"
              "Distance from target|3.00 m|6.00 m\n"
              "Screen width|2.00 m|4.00 m\n"
              "Screen height|1.25 m|\n"
              "Pixel size|1.00 mm|2.00 mm\n");
    block.mode = CalcMode::kDistance;
    EXPECT_TRUE(TableOf(block).starts_with("Distance from target|3.00 m|\nScreen width|2.00 m|\n"));
    EXPECT_EQ(ReadNumberEntry("2,5"), 2.5);
    EXPECT_EQ(ReadNumberEntry("2.5"), 2.5);
  });
}

TEST(CalcBlock, RaisesAnInputToItsFloor) {
  // One block takes -500 in each mode in turn, so the floors below also show that no later input
  // overwrites an earlier one.
  CalcBlockData block;
  for (const CalcInput& input : kCalcInputs) {
    block.mode = input.mode;
    SetCalcInput(block, -500);
  }
  EXPECT_DOUBLE_EQ(block.sw_in_cm, 0.01);
  EXPECT_DOUBLE_EQ(block.l_cm, 1);
  EXPECT_DOUBLE_EQ(block.pixel_in_mm, 0.001);
  EXPECT_DOUBLE_EQ(block.lux_in, 0.1);
}

TEST(NumberEntry, TakesOneSeparatorAndALeadingMinus) {
  InlineTextEdit field;
  field.Open("12.50");
  EXPECT_FALSE(SignedEntryAccepts(field, ','));
  EXPECT_TRUE(SignedEntryAccepts(field, '-'));
  // The comma passes although the field holds a point, while after the caret move below the
  // leading point is dropped and twenty digits are cut to sixteen.
  EXPECT_EQ(FilterUnsignedEntry(field, "-1,2.3"), "1,23");
  field.MoveCaret(1, false);
  EXPECT_FALSE(SignedEntryAccepts(field, '-'));
  EXPECT_EQ(FilterUnsignedEntry(field, "." + std::string(20, '7')), std::string(16, '7'));
}

TEST(TrAxis, IsLogarithmicAndStopsAtItsEnds) {
  const TrAxis axis(0.5, 2, 150);
  EXPECT_DOUBLE_EQ(axis.RatioAt(75), 1);
  EXPECT_DOUBLE_EQ(axis.RatioAt(-20), 0.5);
  EXPECT_DOUBLE_EQ(axis.RatioAt(400), 2);
  EXPECT_EQ(axis.ColumnOf(0.1), 10);
  // Ratios map to columns 10 to 140: log(1.5 / 0.5) / log(2 / 0.5) is 0.792, and 0.792 x 130 + 10
  // rounds to 113.
  EXPECT_EQ(axis.ColumnOf(1.5), 113);
  EXPECT_EQ(axis.ColumnOf(9), 140);
  EXPECT_EQ(axis.ColumnOf(NAN), 10);
  EXPECT_EQ(TrAxis(0, 0, 150).ColumnOf(1), 140);
}

}  // namespace
}  // namespace kavel
