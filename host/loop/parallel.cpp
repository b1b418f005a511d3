#include "host/loop/parallel.h"

#include <tbb/parallel_for.h>
#include <tbb/task_arena.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "host/plugins/guard.h"
#include "host/system/faults.h"

namespace host {
namespace {

using Range = tbb::blocked_range<std::int64_t>;
using RangeBody = std::function<void(const Range&)>;

std::atomic<int> worker_count = 0;

#ifdef HOST_THREAD_SANITIZER

// TBB is not instrumented, so the thread sanitizer misses its synchronisation and reports false
// races. Plain threads take its place; a nested loop stays on the thread that started it.
void Spread(const Range& range, int workers, const RangeBody& run) {
  constexpr int kDefaultWorkers = 4;
  thread_local bool is_worker = false;
  if (is_worker || !range.is_divisible()) return run(range);

  const auto chunk = static_cast<std::int64_t>(range.grainsize());
  std::atomic<std::int64_t> next = range.begin();
  std::vector<std::jthread> threads(workers == 0 ? kDefaultWorkers : workers);
  for (std::jthread& thread : threads) {
    thread = std::jthread([&] {
      is_worker = true;
      // Relaxed, so that taking a chunk does not order the bodies and hide their races.
      const auto take = [&] { return next.fetch_add(chunk, std::memory_order_relaxed); };
      for (std::int64_t first = take(); first < range.end(); first = take()) {
        run(Range(first, std::min(first + chunk, range.end())));
      }
    });
  }
}

#else

// Arenas are kept, since moving the workers into a new one takes as long as a short loop.
tbb::task_arena& ArenaOf(int workers) {
  static std::mutex mutex;
  static std::map<int, tbb::task_arena> arenas;
  const std::scoped_lock lock(mutex);
  return arenas.try_emplace(workers, workers).first->second;
}

void Spread(const Range& range, int workers, const RangeBody& run) {
  if (workers == 0) {
    tbb::parallel_for(range, run);
  } else {
    ArenaOf(workers).execute([&] { tbb::parallel_for(range, run); });
  }
}

#endif

}  // namespace

void SetWorkerCount(int count) {
  worker_count = count;
}

bool ParallelFor(std::int64_t begin, std::int64_t end,
                 const std::function<void(std::int64_t)>& body, std::int64_t chunk) {
  if (FailsNow(Fault::kParallelLoop)) return false;
  const auto run = [&body](const Range& range) {
    CallModule("the body of a parallel loop", [&] {
      for (std::int64_t i = range.begin(); i != range.end(); ++i) body(i);
    });
  };
  if (begin >= end) return true;
  const Range range(begin, end, chunk < 1 ? 1 : chunk);
  const int workers = worker_count;
  if (workers == 1) {
    run(range);
  } else {
    Spread(range, workers, run);
  }
  return true;
}

void ForEachIndex(int count, const std::function<void(int)>& body) {
  const auto run = [&body](std::int64_t index) { body(static_cast<int>(index)); };
  if (ParallelFor(0, count, run, 1)) return;
  for (int index = 0; index < count; ++index) body(index);
}

}  // namespace host
