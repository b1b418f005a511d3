/*
 * Checks that ReplaceAll passes over its own insertions and ignores an empty pattern, and that
 * UppercaseAscii changes a to z only.
 */
#include "engine/base/text.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(ReplaceAll, NeverSearchesWhatItInserted) {
  const struct {
    const char *text, *pattern, *replacement, *replaced;
  } cases[] = {{"aXbXX", "X", "XX", "aXXbXXXX"},
               {"aXXbXXXX", "", "y", "aXXbXXXX"},
               {"aaa", "a", "aa", "aaaaaa"},
               {"aaa", "", "b", "aaa"}};
  for (const auto& c : cases) {
    EXPECT_EQ(ReplaceAll(c.text, c.pattern, c.replacement), c.replaced) << c.text;
  }
}

TEST(Text, UpperCaseLeavesOtherLettersAlone) {
  // The backquote and the brace are the direct neighbours of a and z in ASCII, so they catch a
  // range that is one too wide.
  EXPECT_EQ(UppercaseAscii("façade `a-z{ 4k"), "FAçADE `A-Z{ 4K");
}

}  // namespace
}  // namespace kavel
