/*
 * Covers the simulated pointer that modules see through GetInputState. SetPointer fixes a state
 * that polling repeats until ReleasePointer, while QueuePointerSteps adds moves that mouse polls
 * and AdvancePointer take from the same queue. Both need a live Session.
 */
#include "host/system/pointer.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/system/faults.h"

namespace host {
namespace {

BaseContainer Poll(std::int32_t device, std::int32_t channel = BFM_INPUT_MOUSELEFT) {
  BaseContainer state;
  EXPECT_TRUE(GetInputState(device, channel, state));
  return state;
}

TEST(Pointer, StaysHeldUntilItIsReleased) {
  Session session;
  SetPointer({.button = BFM_INPUT_MOUSELEFT, .qualifier = QSHIFT});
  EXPECT_TRUE(Poll(BFM_INPUT_MOUSE).GetBool(BFM_INPUT_VALUE));
  EXPECT_FALSE(Poll(BFM_INPUT_MOUSE, BFM_INPUT_MOUSERIGHT).GetBool(BFM_INPUT_VALUE));
  EXPECT_TRUE(Poll(BFM_INPUT_MOUSE).GetBool(BFM_INPUT_VALUE));
  ReleasePointer();
  EXPECT_FALSE(Poll(BFM_INPUT_MOUSE).GetBool(BFM_INPUT_VALUE));
  // Releasing lets go of the button but keeps the qualifier.
  EXPECT_EQ(Poll(BFM_INPUT_KEYBOARD).GetInt32(BFM_INPUT_QUALIFIER), QSHIFT);

  MakeFail(Fault::kInputState, BFM_INPUT_KEYBOARD);
  BaseContainer state;
  EXPECT_FALSE(GetInputState(BFM_INPUT_KEYBOARD, 0, state));
}

TEST(Pointer, ServesItsStepsToPollingAndToDragsAlike) {
  Session session;
  SetPointer({.x = 10, .y = 20, .button = BFM_INPUT_MOUSELEFT});
  QueuePointerSteps({{.dx = 5, .qualifier = QCTRL, .milliseconds = 40}, {.dy = -3}},
                    DragEnd::kEscape);
  // This poll takes the first step: x goes from 10 to 15, and its qualifier and 40 milliseconds
  // take effect with it.
  EXPECT_EQ(Poll(BFM_INPUT_MOUSE).GetFloat(BFM_INPUT_X), 15);
  // Reading the keyboard takes no step.
  EXPECT_EQ(Poll(BFM_INPUT_KEYBOARD).GetInt32(BFM_INPUT_QUALIFIER), QCTRL);
  EXPECT_EQ(GeGetMilliSeconds(), 40);
  // Takes the second step, which moves y from 20 to 17.
  EXPECT_EQ(AdvancePointer(), PointerProgress::kMoved);
  EXPECT_EQ(GetPointer().y, 17);
  // The queue is empty now, so the drag ends the way it was told to, and the button counts as
  // released.
  EXPECT_EQ(AdvancePointer(), PointerProgress::kEscaped);
  EXPECT_FALSE(Poll(BFM_INPUT_MOUSE).GetBool(BFM_INPUT_VALUE));
}

}  // namespace
}  // namespace host
