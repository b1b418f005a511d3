/*
 * Keeps a process-wide count that nothing resets, so compare two readings.
 */
#include "host/loop/stop_threads.h"

namespace host {
namespace {

int stops = 0;

}  // namespace

void StopAllThreads() {
  ++stops;
}

int CountStopAllThreads() {
  return stops;
}

}  // namespace host
