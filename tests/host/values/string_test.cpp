/*
 * Checks that String keeps valid UTF-8, replaces invalid bytes, tells null from empty and counts
 * characters instead of bytes.
 */
#include "host/values/string.h"

#include <gtest/gtest.h>

namespace host {
namespace {

TEST(StringTest, GivesValidTextBackAsItWas) {
  for (const char* text : {"", "plain", "°·×–—…•↑↓⤓", "Éclairé à 45°", "\U0001F4FD\U0010FFFF"}) {
    EXPECT_EQ(String(text).Utf8(), text);
  }
}

TEST(StringTest, ReplacesInvalidUtf8) {
  const std::string mark = "\uFFFD";
  const std::pair<std::string, std::string> cases[] = {
      {"a\xFFz", "a" + mark + "z"},
      {"\xC3", mark},
      {"\xC0\xAF", mark + mark},                        // overlong encoding of "/"
      {"\xED\xA0\x80", mark + mark + mark},             // lone surrogate
      {"\xF4\x90\x80\x80", mark + mark + mark + mark},  // beyond U+10FFFF
      {"\xE2\x82z", mark + mark + "z"},
  };
  // Each byte outside a valid sequence becomes one mark, so the four bytes beyond U+10FFFF give
  // four and the cut-off E2 82 gives two.
  for (const auto& [bytes, text] : cases) EXPECT_EQ(String(bytes).Utf8(), text);
}

TEST(StringTest, TellsNullFromEmpty) {
  EXPECT_TRUE(String().IsNull());
  EXPECT_TRUE(String(static_cast<const char*>(nullptr)).IsNull());
  EXPECT_FALSE(String("").IsNull());
  EXPECT_TRUE(String("").IsEmpty());
  // Equality ignores the difference that IsNull shows, and adding even an empty text turns null
  // into empty.
  EXPECT_EQ(String(), String(""));
  EXPECT_FALSE((String() + "").IsNull());
}

TEST(StringTest, CountsCharacters) {
  const String text = String("45") + "° ⤓";
  // 4, 5, °, space and ⤓ are 5 characters but 8 bytes of UTF-8.
  EXPECT_EQ(text.Length(), 5u);
  EXPECT_TRUE(text.Contains("° "));
  EXPECT_FALSE(text.Contains("46"));
  EXPECT_EQ(String::FromUInt(~std::uint64_t(0)), "18446744073709551615");
  EXPECT_EQ(String::FromInt(-5), "-5");
}

}  // namespace
}  // namespace host
