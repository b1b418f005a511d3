/*
 * Exercises the main loop with jobs, timers, clock changes and document evaluation. Each test
 * opens a session, queues work and then drives the loop itself, by one turn, until idle or for a
 * span of time. One test asks for the real clock; the others that deal with time rely on a clock
 * that they move themselves.
 */
#include "host/loop/loop.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/plugins/registration.h"
#include "host/scene/document.h"
#include "host/system/faults.h"

namespace host {
namespace {

TEST(Loop, RunsJobsInOrderAndThoseTheyPostInTheNextTurn) {
  Session session;
  std::string ran;
  PostMainJob([&] {
    ran += "a";
    PostMainJob([&] { ran += "c"; });
  });
  // Joining first guarantees that the job is queued before the turn; it must still run on the main
  // thread.
  std::thread([&] { PostMainJob([&] { ran += GeIsMainThread() ? "b" : "!"; }); }).join();
  EXPECT_EQ(ran, "");
  EXPECT_TRUE(RunTurn());
  EXPECT_EQ(ran, "ab");
  EXPECT_EQ(RunUntilIdle(), 1);
  EXPECT_EQ(ran, "abc");
}

TEST(Loop, FiresEachTimerAtItsOwnTime) {
  Session session;
  std::vector<double> fired;
  std::function<void()> again = [&] {
    fired.push_back(GeGetMilliSeconds());
    // Timers take seconds and the clock gives milliseconds, so 0.12 means 120. The entries are
    // 120, -1 at 150, 240 and 360; the fourth ends the chain.
    if (fired.size() < 4) StartTimer(0.12, again);
  };
  StartTimer(0.12, again);
  StartTimer(0.15, [&] { fired.push_back(-1); });
  // Waiting timers do not count as work, so this returns at once without moving the clock.
  EXPECT_EQ(RunUntilIdle(), 0);
  RunFor(1000);
  EXPECT_EQ(fired, (std::vector<double>{120, -1, 240, 360}));
  EXPECT_EQ(GeGetMilliSeconds(), 1000);
}

TEST(Loop, ServesOtherThreadsWhileRealTimePasses) {
  Session session({.clock = ClockMode::kReal});
  double served = -1;
  // Declared after served, so the thread is joined before the variable it refers to goes away.
  std::jthread other([&served] {
    GeSleep(20);
    PostMainJob([&served] { served = GeGetMilliSeconds(); });
  });
  RunFor(500);
  EXPECT_GE(served, 20);
  EXPECT_LT(served, 500);
}

TEST(Loop, ClockWrapsAndASleepMovesIt) {
  Session session;
  SetClock(4294967290.0);
  const std::uint32_t before = GeGetTimer();
  GeSleep(15);
  // The counter has 32 bits: 4294967290 + 15 passes 4294967296 by 9. Unsigned subtraction still
  // yields the 15 that passed.
  EXPECT_EQ(GeGetTimer(), 9u);
  EXPECT_EQ(GeGetTimer() - before, 15u);
}

TEST(Loop, RejectsJobsOnFaultsAndAfterStopping) {
  Session session;
  MakeFail(Fault::kJob);
  MakeFail(Fault::kTimer);
  EXPECT_FALSE(PostMainJob([] {}));
  EXPECT_FALSE(StartTimer(1, [] {}));
  // Each fault strikes once, so the second job is accepted; stopping the loop then keeps it from
  // running.
  EXPECT_TRUE(PostMainJob([] {}));
  EXPECT_TRUE(MainQueueTakesJobs());
  StopLoop();
  EXPECT_FALSE(MainQueueTakesJobs());
  EXPECT_FALSE(PostMainJob([] {}));
  EXPECT_EQ(RunUntilIdle(), 0);
}

TEST(Loop, ThrowsWhenItNeverBecomesIdle) {
  Session session;
  std::function<void()> endless = [&] { PostMainJob(endless); };
  endless();
  EXPECT_THROW(RunUntilIdle(), std::runtime_error);
}

TEST(LoopDeathTest, AnExceptionOutOfACallbackEndsTheRunAndNamesIt) {
  // This style starts the test anew in a child process instead of only forking, which matters once
  // threads exist.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  Session session;
  PostMainJob([] { throw std::runtime_error("no lens"); });
  EXPECT_DEATH(RunTurn(), "a job on the main thread threw an exception: no lens");
}

constexpr std::int32_t kWitness = 1000123;
std::vector<bool> executed_on_main;

class Witness : public ObjectData {
 public:
  bool AddToExecution(BaseObject& object, PriorityList& list) override {
    list.push_back({&object, 0});
    return true;
  }
  void Execute(BaseObject&, BaseDocument&, std::int32_t) override {
    executed_on_main.push_back(GeIsMainThread());
  }
};

TEST(Loop, SeveralEventsLeadToOneEvaluation) {
  Session session;
  executed_on_main.clear();
  ASSERT_TRUE(RegisterObjectPlugin(
      {.id = kWitness, .name = "Witness", .flags = OBJECT_CALL_ADDEXECUTION, .allocate = [] {
         return std::make_unique<Witness>();
       }}));
  BaseDocument* document = InsertDocument(BaseDocument::Alloc());
  SetActiveDocument(document);
  document->InsertObject(BaseObject::Alloc(kWitness));
  RunUntilIdle();
  // Drops what the setup itself caused, so that only the events below are counted.
  executed_on_main.clear();

  EventAdd();
  EventAdd();
  EXPECT_TRUE(executed_on_main.empty());
  RunUntilIdle();
  EvaluateOnWorker(true);
  EventAdd();
  RunUntilIdle();
  // The two events before the first run gave one evaluation on the main thread, the third one on a
  // worker.
  EXPECT_EQ(executed_on_main, (std::vector<bool>{true, false}));
}

}  // namespace
}  // namespace host
