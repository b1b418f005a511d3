/*
 * Checks how schema versions and text ids are parsed, including the fallbacks for text that does
 * not fit.
 */
#include "engine/catalogue/records.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(Records, SchemaVersionsAreReadFromTheStartOfAText) {
  struct Case {
    const char* text;
    SchemaVersion version;
  };
  // Both numbers are needed, so "2" falls back to 1.0. 4294967298 would wrap to 2 in 32 bits.
  for (const Case& test : {
           Case{"2.5", {2, 5}},
           Case{"1.10 beta", {1, 10}},
           Case{" 1. 7.3", {1, 7}},
           Case{"1", {1, 0}},
           Case{"2", {1, 0}},
           Case{"0.9", {1, 0}},
           Case{"3.-1", {1, 0}},
           Case{"2 .5", {1, 0}},
           Case{"4294967298.1", {1, 0}},
           Case{"none", {1, 0}},
           Case{"", {1, 0}},
       }) {
    EXPECT_EQ(ParseSchemaVersion(test.text), test.version) << test.text;
  }
  EXPECT_EQ(FormatSchemaVersion({1, 10}), "1.10");
}

TEST(Records, TextIdsAreDigitsAlone) {
  struct Case {
    const char* text;
    std::int32_t id;
  };
  // Anything but digits gives 0, as does a number above the 32-bit maximum.
  for (const Case& test :
       {Case{"", 0}, Case{"12", 12}, Case{"12a", 0}, Case{"+1", 0}, Case{" 1", 0}, Case{"007", 7},
        Case{"2147483647", 2147483647}, Case{"2147483648", 0}, Case{"99999999999999999999", 0}}) {
    EXPECT_EQ(SpecParseId(test.text), test.id) << test.text;
  }
}

}  // namespace
}  // namespace kavel
