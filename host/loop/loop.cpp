/*
 * Runs posted jobs, timers and change events in turns on one thread, all through one shared Loop
 * object. Other threads queue work or set flags under its mutex and signal `news`. A turn takes
 * the work out and calls it with the mutex released, so a callback may post more. RunFor
 * alternates RunUntilIdle with waiting for the next timer. StartLoop resets the clock and reopens
 * the queue that StopLoop closes.
 */
#include "host/loop/loop.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>
#include <vector>

#include "host/dialogs/desktop.h"
#include "host/dialogs/messages.h"
#include "host/loop/events.h"
#include "host/plugins/guard.h"
#include "host/scene/document.h"
#include "host/system/faults.h"
#include "host/viewport/redraw.h"

namespace host {
namespace {

using Job = std::function<void()>;

using Milliseconds = std::chrono::duration<double, std::milli>;

constexpr int kTurnsWithoutRest = 10000;

class Clock {
 public:
  void Start(ClockMode mode) {
    mode_ = mode;
    Set(0);
  }
  bool IsStepped() const { return mode_ == ClockMode::kStepped; }
  double Now() const {
    if (IsStepped()) return stepped_;
    return offset_ + RealMilliseconds();
  }
  // Sets the state of both modes. At a real reading of 5000, Set(200) stores an offset of -4800,
  // so 30 ms later the real clock shows 230.
  void Set(double milliseconds) {
    stepped_ = milliseconds;
    offset_ = milliseconds - RealMilliseconds();
  }
  // A stepped clock jumps there at once and never backwards. With the real clock, a time already
  // past gives a negative duration, which does not sleep.
  void WaitUntil(double time) {
    if (IsStepped()) {
      stepped_ = std::max(stepped_.load(), time);
    } else {
      std::this_thread::sleep_for(Milliseconds(time - Now()));
    }
  }

 private:
  static double RealMilliseconds() {
    return Milliseconds(std::chrono::steady_clock::now().time_since_epoch()).count();
  }

  std::atomic<ClockMode> mode_ = ClockMode::kReal;
  std::atomic<double> stepped_ = 0;
  std::atomic<double> offset_ = -RealMilliseconds();
};

struct Loop {
  Clock clock;
  std::atomic<std::thread::id> main_thread = std::this_thread::get_id();
  std::atomic<bool> event = false;
  std::atomic<bool> update_interface = false;
  std::atomic<int> events_raised = 0;
  std::atomic<bool> evaluate_on_worker = false;

  std::mutex mutex;  // guards the members below
  bool takes_jobs = true;
  std::vector<Job> jobs;
  std::multimap<double, Job> timers;  // keyed by due time
  std::condition_variable news;       // signalled for a new job, timer or event
};

// Never destroyed, because modules also post jobs from static objects.
Loop& TheLoop() {
  static Loop& loop = *new Loop;
  return loop;
}

void DropWaiting(bool take_new_ones) {
  Loop& loop = TheLoop();
  std::vector<Job> jobs;
  std::multimap<double, Job> timers;  // a job's captures may post again from their destructors
  // Declared last and so released first: the dropped jobs are destroyed afterwards, when a
  // destructor that posts can take the mutex.
  std::lock_guard lock(loop.mutex);
  loop.takes_jobs = take_new_ones;
  jobs.swap(loop.jobs);
  timers.swap(loop.timers);
}

bool RunJobs() {
  Loop& loop = TheLoop();
  std::vector<Job> jobs;
  {
    std::lock_guard lock(loop.mutex);
    // Jobs posted while these run land in the emptied queue and wait for the next turn.
    jobs.swap(loop.jobs);
  }
  for (Job& job : jobs) {
    CallModule("a job on the main thread", job);
    job = nullptr;
  }
  return !jobs.empty();
}

bool RunDueTimers() {
  Loop& loop = TheLoop();
  std::vector<Job> due;
  {
    std::lock_guard lock(loop.mutex);
    // Includes timers due exactly now. Those with equal due times keep their arming order.
    const auto end = loop.timers.upper_bound(loop.clock.Now());
    for (auto timer = loop.timers.begin(); timer != end; ++timer) {
      due.push_back(std::move(timer->second));
    }
    loop.timers.erase(loop.timers.begin(), end);
  }
  for (Job& job : due) {
    CallModule("a timer", job);
    job = nullptr;
  }
  return !due.empty();
}

void EvaluateAndRedraw(BaseDocument& document) {
  if (TheLoop().evaluate_on_worker) {
    std::thread([&document] { document.ExecutePasses(); }).join();
  } else {
    document.ExecutePasses();
  }
  RedrawAllViews(document);
}

}  // namespace

void EventAdd() {
  Loop& loop = TheLoop();
  // RunFor checks `event` and starts waiting under this same mutex, so the notification cannot
  // fall between its check and its wait.
  std::lock_guard lock(loop.mutex);
  loop.event = true;
  ++loop.events_raised;
  loop.news.notify_all();
}

void GeUpdateUI() {
  Loop& loop = TheLoop();
  std::lock_guard lock(loop.mutex);
  loop.update_interface = true;
  loop.news.notify_all();
}

bool PostMainJob(Job job) {
  if (FailsNow(Fault::kJob)) return false;
  Loop& loop = TheLoop();
  std::lock_guard lock(loop.mutex);
  if (!loop.takes_jobs) return false;
  loop.jobs.push_back(std::move(job));
  loop.news.notify_all();
  return true;
}

bool MainQueueTakesJobs() {
  std::lock_guard lock(TheLoop().mutex);
  return TheLoop().takes_jobs;
}

bool StartTimer(double seconds, Job job) {
  if (FailsNow(Fault::kTimer)) return false;
  Loop& loop = TheLoop();
  std::lock_guard lock(loop.mutex);
  if (!loop.takes_jobs) return false;
  loop.timers.emplace(loop.clock.Now() + seconds * 1000, std::move(job));
  loop.news.notify_all();
  return true;
}

std::uint32_t GeGetTimer() {
  // Goes through 64 bits because converting a double too large for 32 is undefined, while
  // narrowing an unsigned integer wraps: 4294967297 gives 1.
  return static_cast<std::uint32_t>(static_cast<std::uint64_t>(GeGetMilliSeconds()));
}

double GeGetMilliSeconds() {
  return TheLoop().clock.Now();
}

void GeSleep(int milliseconds) {
  Clock& clock = TheLoop().clock;
  clock.WaitUntil(clock.Now() + milliseconds);
}

bool GeIsMainThread() {
  return TheLoop().main_thread.load() == std::this_thread::get_id();
}

void StartLoop(ClockMode mode) {
  DropWaiting(true);
  Loop& loop = TheLoop();
  loop.clock.Start(mode);
  loop.main_thread = std::this_thread::get_id();
  loop.event = false;
  loop.update_interface = false;
  loop.events_raised = 0;
  loop.evaluate_on_worker = false;
}

void StopLoop() {
  DropWaiting(false);
  TheLoop().event = false;
}

bool AnswerEvent() {
  Loop& loop = TheLoop();
  // Cleared before the evaluation, so an EventAdd raised during it leads to another turn.
  const bool changed = loop.event.exchange(false);
  // The exchange stands first so that it also runs when `changed` is true; otherwise the flag
  // would cause a second broadcast.
  if (!loop.update_interface.exchange(false) && !changed) return false;
  BaseDocument* document = GetActiveDocument();
  if (changed && document != nullptr) EvaluateAndRedraw(*document);
  BroadcastCoreMessage(EVMSG_CHANGE);
  return true;
}

bool RunTurn() {
  // Each result is stored first, since `||` between the calls would skip the later steps once one
  // had work.
  const bool jobs = RunJobs();
  const bool timers = RunDueTimers();
  const bool event = AnswerEvent();
  const bool drawn = RefreshWindows();
  return jobs || timers || event || drawn;
}

// The closing idle turn is not counted: a job that posts one more job gives 2 if nothing else is
// due.
int RunUntilIdle() {
  for (int turns = 0; turns < kTurnsWithoutRest; ++turns) {
    if (!RunTurn()) return turns;
  }
  throw std::runtime_error("the main loop does not come to rest");
}

// In stepped mode, 100 ms from 0 with a timer due at 30 goes to 30, runs it, then goes to 100. A
// timer due at 100 still runs, because the end is checked after the turns.
void RunFor(double milliseconds) {
  Loop& loop = TheLoop();
  const double end = loop.clock.Now() + milliseconds;
  for (;;) {
    RunUntilIdle();
    if (loop.clock.Now() >= end) return;
    std::unique_lock lock(loop.mutex);
    if (!loop.jobs.empty() || loop.event) continue;  // posted meanwhile by another thread
    const double next = loop.timers.empty() ? end : std::min(end, loop.timers.begin()->first);
    if (loop.clock.IsStepped()) {
      loop.clock.WaitUntil(next);
    } else {
      // Releases the mutex while waiting. After an early wake-up the loop simply checks the time
      // again.
      loop.news.wait_for(lock, Milliseconds(next - loop.clock.Now()));
    }
  }
}

void SetClock(double milliseconds) {
  Loop& loop = TheLoop();
  std::lock_guard lock(loop.mutex);
  // With the clock at 1000 and a timer due at 1500, setting 0 moves the timer to 500, still 500 ms
  // away.
  const double moved = milliseconds - loop.clock.Now();
  loop.clock.Set(milliseconds);
  std::multimap<double, Job> timers;
  for (auto& [due, job] : loop.timers) timers.emplace(due + moved, std::move(job));
  loop.timers.swap(timers);
}

void EvaluateOnWorker(bool on) {
  TheLoop().evaluate_on_worker = on;
}

LoopState GetLoopState() {
  Loop& loop = TheLoop();
  std::lock_guard lock(loop.mutex);
  return {loop.jobs.size(), loop.timers.size(), loop.event, loop.events_raised};
}

}  // namespace host
