// Drives the main loop. A turn runs the jobs posted before it, then the timers that are due, then
// one change event: the active document is evaluated and its views are redrawn, and the open
// dialogs hear of it. Last, the user areas that asked for it are drawn.
#pragma once

#include <cstddef>

namespace host {

enum class ClockMode {
  kReal,
  kStepped,  // advances only when stepped or during a sleep
};

// Starts with no jobs or timers and the clock at 0. The calling thread becomes the main thread.
void StartLoop(ClockMode mode);
// Stops accepting jobs and timers; pending ones are dropped without running.
void StopLoop();

// Only the change event of a turn, for a gadget that keeps the main thread during a drag. False
// when there is none.
bool AnswerEvent();
// False when there was nothing to do.
bool RunTurn();
// Runs turns until nothing is due and returns their number. Later timers stay armed. Throws
// std::runtime_error if the loop never becomes idle.
int RunUntilIdle();
// Lets `milliseconds` pass. Timers run at their due times, and jobs from other threads as soon as
// they arrive.
void RunFor(double milliseconds);

// Sets the clock without running anything. Armed timers keep their remaining delay.
void SetClock(double milliseconds);

// Evaluates on a worker thread while the main thread waits, as the application may.
void EvaluateOnWorker(bool on);

struct LoopState {
  std::size_t jobs = 0;
  std::size_t timers = 0;
  bool event = false;
  int events_raised = 0;  // since the loop started
};
LoopState GetLoopState();

}  // namespace host
