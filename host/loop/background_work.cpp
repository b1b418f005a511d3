#include "host/loop/background_work.h"

#include <condition_variable>
#include <mutex>

#include "host/loop/loop.h"

namespace host {
namespace {

std::mutex mutex;
std::condition_variable finished;
int running = 0;

void WaitForWork() {
  std::unique_lock lock(mutex);
  finished.wait(lock, [] { return running == 0; });
}

}  // namespace

BackgroundWork::BackgroundWork() {
  const std::lock_guard lock(mutex);
  ++running;
}

BackgroundWork::~BackgroundWork() {
  const std::lock_guard lock(mutex);
  --running;
  finished.notify_all();
}

void RunUntilWorkIsDone() {
  RunUntilIdle();
  // A job that the work posted may start more work.
  do {
    WaitForWork();
  } while (RunUntilIdle() > 0);
}

}  // namespace host
