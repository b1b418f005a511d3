/*
 * Checks text editing and fitting on UTF-8 strings, where carets are byte offsets but must stop on
 * whole characters. Key handling is table-driven, from a state before to a state after. Shortening
 * and caret positions use a simple width function defined here, so the expected pixels can be
 * worked out by hand.
 */
#include "engine/display/text_edit.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/text.h"
#include "engine/display/text_measure.h"

namespace kavel {
namespace {

constexpr std::int32_t kKeyUp = 0xF180;

// Offsets count bytes: é fills bytes 3 and 4 of "café", so moving left from 5 lands on 3. Without
// Shift, an arrow over a selection goes to its near edge and moves no further. The last two rows
// hold broken UTF-8, where deletion must neither stop inside the stray bytes nor run past the end.
TEST(InlineTextEdit, HandlesEachKey) {
  struct State {
    const char* text;
    int caret, anchor;
  };
  const struct {
    State before;
    std::int32_t key, qualifiers;
    const char* typed;
    bool handled;
    State after;
  } cases[] = {
      {{"1.25", 4, 0}, kKeyLeft, 0, "", true, {"1.25", 0, 0}},
      {{"1.25", 4, 0}, kKeyLeft, kQualifierShift, "", true, {"1.25", 3, 0}},
      {{"1.25", 1, 3}, kKeyRight, 0, "", true, {"1.25", 3, 3}},
      {{"1.25", 4, 4}, kKeyRight, 0, "", true, {"1.25", 4, 4}},
      {{"café", 5, 5}, kKeyLeft, 0, "", true, {"café", 3, 3}},
      {{"café", 5, 5}, kKeyBackspace, 0, "", true, {"caf", 3, 3}},
      {{"café", 0, 0}, kKeyBackspace, 0, "", true, {"café", 0, 0}},
      {{"–x", 0, 0}, kKeyDelete, 0, "", true, {"x", 0, 0}},
      {{"1.25", 3, 1}, kKeyDelete, 0, "", true, {"15", 1, 1}},
      {{"1.25", 2, 2}, kKeyHome, kQualifierShift, "", true, {"1.25", 0, 2}},
      {{"1.25", 2, 0}, kKeyEnd, 0, "", true, {"1.25", 4, 4}},
      {{"1.25", 1, 3}, 0, 0, "é", true, {"1é5", 3, 3}},
      {{"1.25", 2, 2}, 'a', kQualifierCommand, "a", true, {"1.25", 4, 0}},
      {{"1.25", 2, 2}, 'b', kQualifierCommand, "b", false, {"1.25", 2, 2}},
      {{"1.25", 2, 0}, '\t', 0, "\tx", false, {"1.25", 2, 0}},
      {{"1.25", 2, 0}, kKeyUp, 0, "", false, {"1.25", 2, 0}},
      {{"\x80\x80\xE2", 2, 2}, kKeyBackspace, 0, "", true, {"\xE2", 0, 0}},
      {{"a\xF0", 1, 1}, kKeyDelete, 0, "", true, {"a", 1, 1}},
  };
  for (const auto& [before, key, qualifiers, typed, handled, after] : cases) {
    SCOPED_TRACE(testing::Message() << before.text << " key " << std::hex << key);
    InlineTextEdit edit = {false, before.text, before.caret, before.anchor};
    // The closed edit must also leave text and caret alone, because the same object is used for
    // the open case below.
    EXPECT_FALSE(edit.HandleKey(key, qualifiers, typed)) << "closed";
    edit.editing = true;
    EXPECT_EQ(edit.HandleKey(key, qualifiers, typed), handled);
    EXPECT_EQ(std::tie(edit.text, edit.caret, edit.anchor),
              std::tuple(std::string(after.text), after.caret, after.anchor));
  }
}

// 10 per code point, 3 per dot.
double Width(std::string_view text) {
  // Continuation bytes are subtracted so that é counts once, and each dot gives back 7 of its 10.
  return 10.0 * (text.size() - std::ranges::count_if(text, ContinuesCharacter)) -
         7.0 * std::ranges::count(text, '.');
}

TEST(ShortenText, GivesWhatRemovingOneCharacterAtATimeGives) {
  // The broken sample is split into two literals because a hex escape would otherwise swallow the
  // letters a and b.
  for (const std::string text : {"", "W", "Façade – côté cour 📽 v1.2", "📽📽📽",
                                 "\x80\x80"
                                 "ab\xE2\x80"}) {
    // The widths run from below zero to just above the full text, so they include an exact fit.
    // Where even the dots are too wide, the slow reference still ends with the dots alone.
    for (int width = -1; width <= Width(text) + 1; ++width) {
      std::string expected = text;
      if (Width(text) > width) {
        while (!expected.empty() && Width(expected + "...") > width) {
          expected.resize(PreviousCodePointBoundary(expected, static_cast<int>(expected.size())));
        }
        expected += "...";
      }
      EXPECT_EQ(ShortenText(text, width, Width), expected) << width;
    }
  }
  // The full text needs 40, while three letters and three dots need 30 + 9 = 39 and just fit.
  EXPECT_EQ(ShortenText("côté", 39, Width), "côt...");
}

TEST(CaretStops, MapBetweenOffsetsAndPositions) {
  // The stops are offsets 0, 1, 3 and 4 at 100, 110, 120 and 130, and positions outside them go to
  // the nearest end.
  const CaretStops stops("aéb", 100, Width);
  EXPECT_EQ(stops.XOf(3), 120);
  EXPECT_EQ(stops.XOf(2), 110) << "inside a character";
  EXPECT_EQ(stops.XOf(9), 130);
  EXPECT_EQ(stops.OffsetAt(115), 1) << "the earlier of two";
  EXPECT_EQ(stops.OffsetAt(116), 3);
  EXPECT_EQ(stops.OffsetAt(-5), 0);
  EXPECT_EQ(CaretStops().OffsetAt(50), 0);
}

}  // namespace
}  // namespace kavel
