// Work that a module does on its own threads. A run without a window ends only after it is done.
#pragma once

namespace host {

// The work counts as running for as long as this object lives. Any thread.
class BackgroundWork {
 public:
  BackgroundWork();
  ~BackgroundWork();
  BackgroundWork(const BackgroundWork&) = delete;
  BackgroundWork& operator=(const BackgroundWork&) = delete;
};

// Runs the loop until it is idle and no background work is left, including the jobs that the work
// posts. The work must not wait for the main thread. Main thread.
void RunUntilWorkIsDone();

}  // namespace host
