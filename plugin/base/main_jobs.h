// Work that must wait for the main thread: a node may not show a dialog or change the document from
// inside a message, a redraw or a build. Jobs carry links, not pointers, and find their target
// again when they run. An exception that leaves a job is written to the console.
#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "host/values/string.h"

namespace kavel {

using Job = std::function<void()>;

// Both return false when the host refuses; the job then never runs. Any thread.
bool PostMainThreadJob(Job job);
[[nodiscard]] bool StartMainThreadTimer(double seconds, Job job);

// Coalesces requests: while one job waits, further ones are dropped. It is free again when the job
// starts, and when the host refuses or discards it. Any thread.
class PostOnce {
 public:
  // All return whether a job is waiting now.
  bool Post(Job job);
  bool PostAfter(double seconds, Job job);
  // Checks every `seconds` until the left mouse button is up.
  bool PostWhenMouseUp(double seconds, Job job);

  bool IsPending() const { return *pending_; }

 private:
  bool Submit(Job job, const std::function<bool(Job)>& submit);

  std::shared_ptr<std::atomic<bool>> pending_ = std::make_shared<std::atomic<bool>>(false);
};

// Shows a warning once the left mouse button is up, so that it never interrupts a drag. Replaces a
// text that is still waiting. Does nothing off the main thread.
void ShowMessageWhenMouseUp(const host::String& text);
// Changes whenever a text was shown or dropped: until then, further texts are for the same box.
// Main thread.
int MessageBoxNumber();
// For a drag that was taken back, and with it what the text reports. Main thread.
void DropWaitingMessage();

// Evaluates the active document and redraws its view. The windows follow what that has changed.
void RedrawActiveView();
// Evaluates the active document and redraws its active view soon. Any thread.
void RequestActiveViewRedraw();

}  // namespace kavel
