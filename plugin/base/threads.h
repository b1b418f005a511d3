// The module's background threads, which are joined before it is unloaded.
#pragma once

#include <functional>
#include <stop_token>

namespace kavel {

// Runs `body` on a new thread. A long-running body should poll `stop` and return early, and must
// not wait for the main thread. An exception that escapes it ends only that thread and is logged to
// the console. Returns false if the module is shutting down, or if the thread cannot be created
// (also logged). Any thread.
bool StartModuleThread(std::function<void(std::stop_token stop)> body);

// Allows threads to be started again after EndModuleThreads. Main thread.
void AllowModuleThreads();
// Asks every thread to stop, joins them and refuses new ones. Main thread.
void EndModuleThreads();

}  // namespace kavel
