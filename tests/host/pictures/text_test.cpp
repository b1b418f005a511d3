/*
 * Measures and draws short texts with the font that a session finds once a module is linked. Each
 * test opens its own session and links a module whose functions do nothing, because the link alone
 * makes the font available. Widths are compared as exact pixel counts, masks by the place and the
 * amount of their coverage.
 */
#include "host/pictures/text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"

namespace host {
namespace {

constexpr ModuleFunctions kAnyModule = {[] { return true; }, [] {},
                                        [](std::int32_t, void*) { return true; }};

TEST(Text, IsAsWideAsItsCharactersTogether) {
  Session session;
  // The three characters count 7 each here, whatever their shape; with the font an "i" is 3 wide.
  EXPECT_EQ(TextWidth("0iW"), 21) << "without a module there is no font";
  ASSERT_EQ(session.LinkModule(kAnyModule, kavel::BuildFolder() / "plugins/kavel"), "");
  EXPECT_EQ(TextWidth("0"), 7);
  EXPECT_EQ(TextWidth("i"), 3);
  // These characters take two or three bytes each in UTF-8, so a width added up byte by byte would
  // differ.
  EXPECT_EQ(TextWidth("é·–×"), TextWidth("é") + TextWidth("·") + TextWidth("–") + TextWidth("×"));
  EXPECT_EQ(TextWidth("\U0001F4FD"), 7) << "a character that the font lacks";
  EXPECT_EQ(TextWidth(""), 0);
}

TEST(Text, DrawsEachCharacterInItsPlace) {
  Session session;
  ASSERT_EQ(session.LinkModule(kAnyModule, kavel::BuildFolder() / "plugins/kavel"), "");
  for (const int scale : {1, 2}) {
    const TextMask mask = DrawTextMask(" | ", scale);
    ASSERT_EQ(mask.width, TextWidth(" | ") * scale);
    ASSERT_EQ(mask.height, kTextHeight * scale);
    const int left = TextWidth(" ") * scale;
    const int right = TextWidth(" |") * scale;
    int covered = 0;
    // The mask is stored row by row, so the remainder of the index by the width is the column.
    for (int i = 0; i < mask.width * mask.height; ++i) {
      if (mask.coverage[i] == 0) continue;
      ++covered;
      EXPECT_TRUE(i % mask.width >= left && i % mask.width < right) << i % mask.width;
    }
    // The scale works in both directions, so the least coverage grows with its square: 10 pixels,
    // then 40.
    EXPECT_GE(covered, 10 * scale * scale);
  }
  EXPECT_TRUE(DrawTextMask("").coverage.empty());
}

TEST(Text, HasSizesAndWeights) {
  Session session;
  ASSERT_EQ(session.LinkModule(kAnyModule, kavel::BuildFolder() / "plugins/kavel"), "");
  const TextStyle large = {.size = 22};
  const TextStyle bold = {.size = 22, .weight = FontWeight::kBold};
  EXPECT_EQ(TextWidth("00", large), 28);
  EXPECT_EQ(TextWidth("00", bold), 30);
  EXPECT_EQ(DrawTextMask("0", 1, large).height, 26);
  const auto ink = [](const TextStyle& style) {
    const TextMask mask = DrawTextMask("0", 1, style);
    return std::accumulate(mask.coverage.begin(), mask.coverage.end(), 0.0);
  };
  // The large zero is 14 wide against 7, so it is twice as large in both directions and holds
  // about four times the ink.
  EXPECT_NEAR(ink(large) / ink({}), 4, 0.4);
  EXPECT_GT(ink(bold) / ink(large), 1.25);
}

}  // namespace
}  // namespace host
