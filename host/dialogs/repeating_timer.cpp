/*
 * Repeats by arming a new loop timer after each tick. The loop holds only a weak pointer, so a
 * tick that is still pending after Stop does nothing.
 */
#include "host/dialogs/repeating_timer.h"

#include "host/loop/events.h"

namespace host {

bool RepeatingTimer::Start(int milliseconds, std::function<void()> tick) {
  Stop();
  if (milliseconds <= 0) return true;
  running_ = std::make_shared<Running>(Running{milliseconds, std::move(tick)});
  return Arm(running_);
}

bool RepeatingTimer::Arm(const std::shared_ptr<Running>& running) {
  return StartTimer(running->milliseconds / 1000.0, [timer = std::weak_ptr(running)] {
    if (const std::shared_ptr<Running> due = timer.lock()) due->tick();
    // Locked anew because the tick may have stopped or replaced the timer.
    if (const std::shared_ptr<Running> still_running = timer.lock()) Arm(still_running);
  });
}

}  // namespace host
