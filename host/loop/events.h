// Main-loop services for modules: jobs, timers, the clock and change events. Any thread.
#pragma once

#include <cstdint>
#include <functional>

namespace host {

// Signals that the scene changed. Evaluation and redraw follow in the loop's next turn; several
// events merge into one.
void EventAdd();
// Sends the open dialogs the same core message as EventAdd, without an evaluation.
void GeUpdateUI();

// Runs `job` once on the main thread, after the current callback has returned, in the order of
// posting. False when it could not be posted.
bool PostMainJob(std::function<void()> job);
// Whether the main thread still accepts jobs; false once the host is shutting down.
bool MainQueueTakesJobs();

// Runs `job` once on the main thread after `seconds`. False when the timer could not be armed.
bool StartTimer(double seconds, std::function<void()> job);

// The host's clock in milliseconds; wraps around.
std::uint32_t GeGetTimer();
// The same clock with fractions of a millisecond and without wrap-around.
double GeGetMilliSeconds();
void GeSleep(int milliseconds);

bool GeIsMainThread();

}  // namespace host
