/*
 * Registers a command that notes in a shared Calls record how it is used, then runs it by id,
 * looks for it in the main menu and ends the session. The fixture owns the record and the session,
 * while the registered commands belong to the host. Counting the living commands shows whether
 * refused and ended registrations release theirs.
 */
#include "host/plugins/commands.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/plugins/registration.h"
#include "host/system/faults.h"

namespace host {
namespace {

constexpr std::int32_t kShown = 1900020, kHidden = 1900021, kLamp = 1900022;

struct Calls {
  std::int32_t state = CMD_ENABLED;
  int executed = 0;
  void* restored = nullptr;
  int alive = 0;
};

class CountingCommand : public CommandData {
 public:
  explicit CountingCommand(Calls& calls) : calls_(calls) { ++calls_.alive; }
  ~CountingCommand() override { --calls_.alive; }

  // True on the first run alone, so that a test can tell a command that ran and returned false
  // from one that did not run, by looking at the count.
  bool Execute(BaseDocument*, GeDialog*) override { return ++calls_.executed == 1; }
  std::int32_t GetState(BaseDocument*, GeDialog*) override { return calls_.state; }
  bool RestoreLayout(void* saved) override {
    calls_.restored = saved;
    return true;
  }

 private:
  Calls& calls_;
};

class Commands : public ::testing::Test {
 protected:
  bool Register(std::int32_t id, std::int32_t flags = 0) {
    return RegisterCommandPlugin({.id = id,
                                  .name = "Count",
                                  .flags = flags,
                                  .command = std::make_unique<CountingCommand>(calls_)});
  }

  // Must stand before the session: members are destroyed in reverse order, and the commands that
  // the session still holds count themselves out of this record.
  Calls calls_;
  Session session_;
};

TEST_F(Commands, RunByIdWhileEnabled) {
  ASSERT_TRUE(Register(kHidden, PLUGINFLAG_HIDE));
  EXPECT_TRUE(CallCommand(kHidden));
  EXPECT_FALSE(CallCommand(kHidden));  // the command's own result
  EXPECT_FALSE(CallCommand(kShown));
  // A state without CMD_ENABLED keeps Execute from being called, so the count below stays at 2.
  calls_.state = CMD_VALUE;
  EXPECT_FALSE(CallCommand(kHidden));
  EXPECT_EQ(calls_.executed, 2);

  EXPECT_TRUE(RestoreCommandLayout(kHidden, this));
  EXPECT_EQ(calls_.restored, this);
}

TEST_F(Commands, StandInTheMenuUnlessHiddenAndEndWithTheSession) {
  // The fault is used up by the next registration of this id, which is why the same call succeeds
  // further down.
  MakeFail(Fault::kRegistration, kShown);
  EXPECT_FALSE(Register(kShown));
  EXPECT_FALSE(RegisterCommandPlugin({.id = kShown, .name = "Nothing"}));
  ASSERT_TRUE(Register(kShown) && Register(kHidden, PLUGINFLAG_HIDE));
  EXPECT_FALSE(Register(kShown));
  ASSERT_TRUE(RegisterObjectPlugin(
      {.id = kLamp, .name = "Lamp", .allocate = [] { return std::make_unique<ObjectData>(); }}));
  EXPECT_EQ(MainMenu(), (std::vector<MainMenuEntry>{{kLamp, "Lamp"}, {kShown, "Count"}}));

  // Four commands were made for the two ids; those of the failed and the duplicate registration
  // are already gone.
  EXPECT_EQ(calls_.alive, 2);
  session_.End();
  EXPECT_EQ(calls_.alive, 0);
}

}  // namespace
}  // namespace host
