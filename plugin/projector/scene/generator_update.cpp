/*
 * Gathers requests to rebuild projectors and carries them out together once none has come for 500
 * ms. RequestGeneratorUpdate notes the projector and the time and sets a timer, whose job either
 * waits for the rest of the quiet time or takes the whole set and rebuilds it. Both share one
 * static state behind a mutex.
 */
#include "plugin/projector/scene/generator_update.h"

#include <cstdint>
#include <mutex>
#include <optional>
#include <set>
#include <utility>

#include "host/loop/events.h"
#include "host/loop/stop_threads.h"
#include "plugin/base/main_jobs.h"
#include "plugin/projector/parameters/manager_state.h"

namespace kavel {
namespace {

constexpr std::uint32_t kQuietMs = 500;
// A timer may fire a little early; this saves it another round.
constexpr std::uint32_t kTimerSlackMs = 15;

// Documents are only compared, so they may have been closed. The number is the object's GUID.
using Projectors = std::set<std::pair<const host::BaseDocument*, std::uint64_t>>;

struct Requests {
  std::mutex mutex;
  Projectors pending;
  std::optional<std::uint32_t> last_time;
  PostOnce timer;

  // Call with the mutex held.
  std::uint32_t QuietFor() const { return last_time ? host::GeGetTimer() - *last_time : kQuietMs; }
};

Requests& TheRequests() {
  static Requests requests;
  return requests;
}

void Rebuild(const Projectors& projectors) {
  const host::BaseDocument* document = host::GetActiveDocument();
  if (document == nullptr || projectors.empty()) return;
  host::StopAllThreads();
  bool marked = false;
  for (host::BaseObject* projector : CollectSceneProjectors(document)) {
    // Requests for a document that is not the active one match nothing here and are dropped.
    if (!projectors.contains({document, projector->GetGUID()})) continue;
    projector->SetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_CACHE);
    marked = true;
  }
  if (marked) host::EventAdd();
}

void RunGeneratorUpdateJob();

void ScheduleGeneratorUpdate(std::uint32_t delay_ms) {
  TheRequests().timer.PostAfter(delay_ms * 0.001, RunGeneratorUpdateJob);
}

void RunGeneratorUpdateJob() {
  Requests& requests = TheRequests();
  std::unique_lock lock(requests.mutex);
  if (const std::uint32_t quiet = requests.QuietFor(); quiet < kQuietMs) {
    lock.unlock();
    // After 200 ms of quiet, for example, the job comes back in 500 + 15 - 200 = 315 ms.
    ScheduleGeneratorUpdate(kQuietMs + kTimerSlackMs - quiet);
    return;
  }
  // Taken out under the lock but rebuilt after its release, so a request made meanwhile starts a
  // new round.
  const Projectors due = std::exchange(requests.pending, {});
  // Without a time QuietFor returns the full 500 ms, so updates no longer count as held.
  requests.last_time.reset();
  lock.unlock();
  Rebuild(due);
}

}  // namespace

void RequestGeneratorUpdate(const host::BaseObject& projector) {
  Requests& requests = TheRequests();
  {
    const std::lock_guard lock(requests.mutex);
    requests.last_time = host::GeGetTimer();
    requests.pending.emplace(projector.GetDocument(), projector.GetGUID());
  }
  ScheduleGeneratorUpdate(kQuietMs);
}

bool GeneratorUpdatesAreHeld() {
  Requests& requests = TheRequests();
  const std::lock_guard lock(requests.mutex);
  return requests.QuietFor() < kQuietMs;
}

}  // namespace kavel
