/*
 * Pins down how BaseContainer converts, finds, copies and compares its values. Getters take a
 * fallback that is returned when an id is missing or its value does not convert, and the tests use
 * fallbacks such as 9 to tell that apart from a real result.
 */
#include "host/values/container.h"

#include <gtest/gtest.h>

#include <limits>

namespace host {
namespace {

TEST(ContainerTest, ConvertsNumbersAndNothingElse) {
  BaseContainer data;
  data.SetData(1, true);
  data.SetData(2, -2.9);
  data.SetData(3, 1e300);
  data.SetData(4, std::nan(""));
  data.SetData(5, "7");
  data.SetData(6, GeData());
  data.SetData(7, std::int64_t(1) << 40);
  EXPECT_EQ(data.GetFloat(1), 1);
  // Cuts towards zero; rounding would give -3.
  EXPECT_EQ(data.GetInt32(2), -2);
  EXPECT_TRUE(data.GetBool(2));
  // A float that is too large is clamped, while the 64-bit integer under id 7 yields the fallback.
  EXPECT_EQ(data.GetInt32(3), std::numeric_limits<std::int32_t>::max());
  EXPECT_EQ(data.GetInt32(4), 0);
  EXPECT_EQ(data.GetInt32(5, 9), 9);
  EXPECT_EQ(data.GetInt32(6, 9), 9);
  EXPECT_EQ(data.GetInt64(7), std::int64_t(1) << 40);
  EXPECT_EQ(data.GetInt32(7, 9), 9);
  EXPECT_EQ(data.GetInt64(2, 9), 9);
  EXPECT_EQ(data.GetString(2, "none"), "none");
  // An empty value still counts as present.
  EXPECT_TRUE(data.Has(6));
  EXPECT_FALSE(data.Has(8));
}

TEST(ContainerTest, FindsEveryIdThroughGrowthAndRemoval) {
  BaseContainer data;
  // Mixes multiples of 4096 with negative ids, such as 2 to 8192 and 3 to -3, so the ids are
  // sparse and differ for each i.
  const auto id = [](std::int32_t i) { return i % 2 == 0 ? i * 4096 : -i; };
  for (std::int32_t i = 0; i < 500; ++i) {
    data.SetData(id(i), i);
    // Looks up the oldest, a middle and the newest id after each insertion, so an entry lost while
    // growing shows up early.
    for (std::int32_t j : {0, i / 2, i}) ASSERT_EQ(data.GetInt32(id(j), -1), j);
    ASSERT_FALSE(data.Has(id(i + 1)));
  }
  for (std::int32_t i = 0; i < 500; i += 3) data.Remove(id(i));
  for (std::int32_t i = 0; i < 500; ++i) EXPECT_EQ(data.GetInt32(id(i), -1), i % 3 == 0 ? -1 : i);
  data.Clear();
  EXPECT_FALSE(data.Has(id(1)));
  data.SetData(id(1), 5);
  EXPECT_EQ(data.GetInt32(id(1)), 5);
}

TEST(ContainerTest, CopiesDeeplyAndComparesByContent) {
  BaseContainer inside;
  inside.SetData(1, Vector(1, 2, 3));
  BaseContainer data;
  data.SetData(10, inside);
  data.SetData(11, "text");
  // Changes the source after it was stored; the stored copy must not follow.
  inside.SetData(1, 0);
  EXPECT_EQ(data.GetContainer(10).GetVector(1), Vector(1, 2, 3));

  BaseContainer other;
  other.SetData(11, "text");
  EXPECT_NE(data, other);
  // Filled in the opposite order to data, so equality cannot depend on the order of insertion.
  other.SetData(10, data.GetContainer(10));
  EXPECT_EQ(data, other);
  BaseContainer changes;
  changes.SetData(11, "new");
  changes.SetData(12, 1);
  other.Merge(changes);
  EXPECT_EQ(other.GetString(11), "new");
  // Merge replaced 11 and added 12, while 10 stayed.
  EXPECT_EQ(other.Size(), 3u);
  EXPECT_EQ(data.GetString(11), "text");
}

}  // namespace
}  // namespace host
