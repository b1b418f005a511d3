// The main loop: scripted input, posted jobs, due timers and change events, one turn after the
// other, and the one clock that feeds them.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace host {

// Tells that something changed. The evaluation and the redraw follow in the loop's next turn;
// several events merge into one. Any thread.
void EventAdd();

// Runs `job` once on the main thread, after the current callback has returned, in the order of
// posting. False when it could not be posted. Any thread.
bool PostMainJob(std::function<void()> job);
// Whether the main thread still takes jobs; not after the host's activity ended.
bool MainQueueTakesJobs();

// Runs `job` on the main thread after `seconds`. Letting go of the handle does not disarm it.
// Null when it could not be armed. Any thread.
class Timer;
std::shared_ptr<Timer> StartTimer(double seconds, std::function<void()> job);

// Milliseconds of the host's clock; wraps.
std::uint32_t GeGetTimer();
// The same clock, as a fraction.
double GeGetMilliSeconds();
void GeSleep(int milliseconds);

bool GeIsMainThread();

}  // namespace host
