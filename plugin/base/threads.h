// Threads of the module. They end before it is unloaded.
#pragma once

#include <functional>
#include <stop_token>

namespace kavel {

// Runs `body` on a thread of its own. A long body looks at `stop` now and then and leaves early; it
// must not wait for the main thread. An exception that leaves it only ends the thread, with a
// line on the console. False when the module is ending, and when no thread can be made, which the
// console tells too. Any thread.
bool StartModuleThread(std::function<void(std::stop_token stop)> body);

// From here on threads are started again. Main thread.
void AllowModuleThreads();
// Asks every thread to stop, waits for them and starts no new ones. Main thread.
void EndModuleThreads();

}  // namespace kavel
