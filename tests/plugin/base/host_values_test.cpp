#include "plugin/base/host_values.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(HostText, RoundTripsAndEndsAtTheFirstNul) {
  for (const std::string text : {"", "4K · 16×9 – “⤓” é"}) {
    EXPECT_EQ(ToStdString(ToC4DString(text)), text);
  }
  EXPECT_EQ(ToStdString(host::String()), "");
  EXPECT_EQ(ToStdString(ToC4DString(std::string("ab\0c", 4))), "ab");
}

}  // namespace
}  // namespace kavel
