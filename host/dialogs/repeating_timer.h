// The timer of a dialog or a user area.
#pragma once

#include <functional>
#include <memory>

namespace host {

// Stops with its owner. `tick` may stop, restart or destroy the timer.
class RepeatingTimer {
 public:
  // Replaces the running timer; a period of 0 only stops it. Returns false if the loop refuses.
  bool Start(int milliseconds, std::function<void()> tick);
  void Stop() { running_.reset(); }

 private:
  struct Running {
    int milliseconds;
    std::function<void()> tick;
  };
  static bool Arm(const std::shared_ptr<Running>& running);

  std::shared_ptr<Running> running_;
};

}  // namespace host
