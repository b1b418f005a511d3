/*
 * Checks that bytes become lowercase digits, that both cases are read back, and that malformed
 * text gives an empty string.
 */
#include "engine/base/hex.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(Hex, ReadsOnlyWholePairsOfDigits) {
  const std::string bytes("\x00\x9f\xff", 3);
  EXPECT_EQ(HexOfBytes(bytes), "009fff");
  EXPECT_EQ(BytesOfHex("009FfF"), bytes);
  for (const char* text : {"009", "00 9", "009g", "00-1", "00+1", "0x9f"}) {
    EXPECT_EQ(BytesOfHex(text), "") << text;
  }
}

}  // namespace
}  // namespace kavel
