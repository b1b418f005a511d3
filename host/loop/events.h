// What a module asks of the main loop: turns of its own, timers, the clock, news of a change.
// Any thread.
#pragma once

#include <cstdint>
#include <functional>

namespace host {

// Tells that something changed. The evaluation and the redraw follow in the loop's next turn;
// several events merge into one.
void EventAdd();

// Runs `job` once on the main thread, after the current callback has returned, in the order of
// posting. False when it could not be posted.
bool PostMainJob(std::function<void()> job);
// Whether the main thread still takes jobs; not after the host's activity ended.
bool MainQueueTakesJobs();

// Runs `job` once on the main thread after `seconds`. False when the timer could not be armed.
bool StartTimer(double seconds, std::function<void()> job);

// Milliseconds of the host's clock; wraps.
std::uint32_t GeGetTimer();
// The same clock, as a fraction, without the wrap.
double GeGetMilliSeconds();
void GeSleep(int milliseconds);

bool GeIsMainThread();

}  // namespace host
