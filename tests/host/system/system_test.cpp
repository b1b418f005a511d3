/*
 * Covers console output, configuration variables and the fault switches that other tests use to
 * make host calls fail. The variables and faults are global state, so these tests clear what they
 * set.
 */
#include "host/system/system.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "host/driver/session.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "host/system/variables.h"

namespace host {
namespace {

TEST(Console, KeepsLinesOfBothKindsInOrder) {
  Session session;
  // Inserted text is not scanned again: the "@" given as second argument stays, and "left" goes to
  // the third mark.
  ConsolePrint(FormatText("@ of @: @", {"1", "@", "left"}));
  // A mark without an argument stays in the text.
  ConsoleWarn(FormatText("@ and @", {"one"}));
  const std::vector<ConsoleLine> expected = {{"1 of @: left", false}, {"one and @", true}};
  EXPECT_EQ(ConsoleLines(), expected);
}

TEST(ConfigurationVariables, TakeTheSwitchThenTheEnvironmentThenTheFallback) {
  struct Case {
    std::vector<std::string> arguments;
    const char* environment;
    bool fallback;
    bool expected;
  };
  // The switch works with one dash, two or none, and a bare one means true. "-g_test2" shows that
  // a matching beginning is not enough.
  const std::vector<Case> cases = {
      {{}, nullptr, false, false},
      {{}, nullptr, true, true},
      {{}, "1", false, true},
      {{}, "off", true, false},
      {{}, "", false, false},  // empty counts as unset
      {{"host", "-g_test"}, "0", false, true},
      {{"host", "--g_test=no"}, "1", true, false},
      {{"host", "g_test=true"}, nullptr, false, true},
      {{"host", "-g_test2", "-"}, nullptr, false, false},
  };
  for (const Case& c : cases) {
    // Clears the value of the previous case, so a null environment really means unset.
    unsetenv("g_test");
    if (c.environment != nullptr) setenv("g_test", c.environment, 1);
    SetConfigurationVariables(c.arguments);
    EXPECT_EQ(RegisterConfigurationVariable("g_test", c.fallback, "Help.", "Tests"), c.expected)
        << testing::PrintToString(c.arguments);
  }
  unsetenv("g_test");
  EXPECT_EQ(ConfigurationVariables().back().help, "Help.");
}

TEST(Faults, FailTheGivenTypeTheGivenNumberOfTimes) {
  MakeFail(Fault::kAllocation, 5159, 2);
  MakeFail(Fault::kClone, kAnyType, kAlways);
  // Another type neither fails nor uses up one of the two failures.
  EXPECT_FALSE(FailsNow(Fault::kAllocation, 0));
  EXPECT_TRUE(FailsNow(Fault::kAllocation, 5159));
  EXPECT_TRUE(FailsNow(Fault::kAllocation, 5159));
  EXPECT_FALSE(FailsNow(Fault::kAllocation, 5159));
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(FailsNow(Fault::kClone, i));
  MakeNothingFail();
  EXPECT_FALSE(FailsNow(Fault::kClone, 1));
}

}  // namespace
}  // namespace host
