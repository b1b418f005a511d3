// Stops the host's evaluation and drawing threads before a module changes a document. Main thread.
#pragma once

namespace host {

// The stand-in runs nothing beside the main thread's work, so it only counts the calls.
void StopAllThreads();
int CountStopAllThreads();

}  // namespace host
