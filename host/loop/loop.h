// The main loop as its driver sees it. A turn runs the jobs posted before it, then the timers that
// are due, then one change event: the active document is evaluated and its views are redrawn.
#pragma once

#include <cstddef>

namespace host {

enum class ClockMode {
  kReal,
  kStepped,  // stands still until it is moved; a sleep moves it
};

// Starts with nothing posted or armed and the clock at 0. The calling thread becomes the main one.
void StartLoop(ClockMode mode);
// No more jobs and timers are taken; those that wait are dropped without running.
void StopLoop();

// False when there was nothing to do.
bool RunTurn();
// Runs turns while there is something to do now, and answers how many. Timers that are due later
// stay armed. Throws std::runtime_error when the loop never comes to rest.
int RunUntilIdle();
// Lets `milliseconds` pass; every timer in between runs at its own time, and what other threads
// post as soon as it comes.
void RunFor(double milliseconds);

// Sets the clock without running anything. Armed timers keep their distance to it.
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
