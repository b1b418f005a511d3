/*
 * Runs work on background threads and joins them at shutdown. One mutex guards `allowed` and the
 * list of workers, so a new thread is either listed before EndModuleThreads takes the list or
 * refused. `allowed` starts false, so AllowModuleThreads has to be called before the first thread.
 */
#include "plugin/base/threads.h"

#include <atomic>
#include <exception>
#include <memory>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

#include "host/loop/background_work.h"
#include "host/system/system.h"

namespace kavel {
namespace {

struct Worker {
  // Shared with the thread, which sets it after the body has ended.
  std::shared_ptr<std::atomic<bool>> done;
  std::jthread thread;
};

std::mutex mutex;
bool allowed = false;
std::vector<Worker> workers;

void Report(const char* what) {
  host::ConsoleWarn(host::FormatText("[Projector] background work failed: @", {what}));
}

// An exception that left the thread's function would terminate the process, so all are caught
// here.
void RunBody(const std::function<void(std::stop_token)>& body, std::stop_token stop) {
  try {
    body(stop);
  } catch (const std::exception& error) {
    Report(error.what());
  } catch (...) {
    Report("unknown error");
  }
}

}  // namespace

bool StartModuleThread(std::function<void(std::stop_token)> body) {
  std::lock_guard lock(mutex);
  if (!allowed) return false;
  // Erasing a worker joins its thread, whose body has already returned.
  std::erase_if(workers, [](const Worker& worker) { return worker.done->load(); });
  const auto done = std::make_shared<std::atomic<bool>>(false);
  try {
    auto work = std::make_unique<host::BackgroundWork>();
    std::jthread thread(
        [body = std::move(body), done, work = std::move(work)](std::stop_token stop) {
          RunBody(body, std::move(stop));
          *done = true;
        });
    workers.push_back({done, std::move(thread)});
    return true;
  } catch (const std::system_error& error) {
    Report(error.what());
    return false;
  }
}

void AllowModuleThreads() {
  std::lock_guard lock(mutex);
  allowed = true;
}

void EndModuleThreads() {
  std::vector<Worker> ending;
  {
    std::lock_guard lock(mutex);
    allowed = false;
    ending.swap(workers);
  }
  // All are asked before the first join, so they wind down together. The lock is free by now, so a
  // worker that calls StartModuleThread is refused instead of deadlocking.
  for (Worker& worker : ending) worker.thread.request_stop();
  ending.clear();  // joins the threads
}

}  // namespace kavel
