/*
 * Checks that HyperFile reads values back in the order of writing, refuses one on demand and
 * limits how deep containers may nest.
 */
#include "host/values/hyper_file.h"

#include <gtest/gtest.h>

#include "host/system/faults.h"

namespace host {
namespace {

TEST(HyperFileTest, ReadsWhatWasWritten) {
  HyperFile written;
  EXPECT_TRUE(written.WriteInt32(-5));
  EXPECT_TRUE(written.WriteBool(true));
  EXPECT_TRUE(written.WriteFloat64(0.1));
  EXPECT_TRUE(written.WriteVector({1, -0.0, 3}));
  EXPECT_TRUE(written.WriteString("45°"));

  HyperFile file(written.Bytes());
  std::int32_t number = 0;
  bool on = false;
  double ratio = 0;
  Vector point;
  String text;
  EXPECT_TRUE(file.ReadInt32(number) && file.ReadBool(on) && file.ReadFloat64(ratio));
  EXPECT_TRUE(file.ReadVector(point) && file.ReadString(text));
  EXPECT_EQ(number, -5);
  EXPECT_TRUE(on);
  EXPECT_EQ(ratio, 0.1);
  // -0.0 == 0.0 holds, so the sign bit is what shows that the minus survived.
  EXPECT_TRUE(std::signbit(point.y));
  EXPECT_EQ(text, "45°");
  EXPECT_TRUE(file.AtEnd());
  // A read past the end fails and leaves its target alone.
  EXPECT_FALSE(file.ReadInt32(number));
  EXPECT_EQ(number, -5);
}

TEST(HyperFileTest, RefusesTheValueThatATestNames) {
  // Values count from 0, so the third write fails; the fault is then used up and the fourth
  // succeeds.
  MakeFail(Fault::kHyperFileValue, 2);
  HyperFile file;
  EXPECT_TRUE(file.WriteInt32(0));
  EXPECT_TRUE(file.WriteVector({}));
  EXPECT_FALSE(file.WriteBool(true));
  EXPECT_TRUE(file.WriteBool(true));
}

TEST(HyperFileTest, FollowsContainersOnlySoDeep) {
  BaseContainer nested;
  for (int i = 0; i < 50; ++i) {
    BaseContainer outer;
    outer.SetData(1, nested);
    nested = outer;
  }
  HyperFile file;
  ASSERT_TRUE(file.WriteContainer(nested));
  BaseContainer read;
  EXPECT_TRUE(HyperFile(file.Bytes()).ReadContainer(read));
  EXPECT_EQ(read, nested);
  // 100 more wrappings make 150 levels; the limit lies somewhere between 50 and there.
  for (int i = 0; i < 100; ++i) {
    BaseContainer outer;
    outer.SetData(1, nested);
    nested = outer;
  }
  EXPECT_FALSE(file.WriteContainer(nested));
}

}  // namespace
}  // namespace host
