#include "host/loop/parallel.h"

#include <tbb/parallel_for.h>
#include <tbb/task_arena.h>

#include <atomic>
#include <memory>

#include "host/plugins/guard.h"
#include "host/system/faults.h"

namespace host {
namespace {

std::atomic<int> worker_count = 0;

}  // namespace

void SetWorkerCount(int count) {
  worker_count = count;
}

bool ParallelFor(std::int64_t begin, std::int64_t end,
                 const std::function<void(std::int64_t)>& body, std::int64_t chunk) {
  if (FailsNow(Fault::kParallelLoop)) return false;
  const auto run = [&body](const tbb::blocked_range<std::int64_t>& range) {
    CallModule("the body of a parallel loop", [&] {
      for (std::int64_t i = range.begin(); i != range.end(); ++i) body(i);
    });
  };
  if (begin >= end) return true;
  const tbb::blocked_range<std::int64_t> range(begin, end, chunk < 1 ? 1 : chunk);
  const int workers = worker_count;
  if (workers == 1) {
    run(range);
  } else if (workers == 0) {
    tbb::parallel_for(range, run);
  } else {
    tbb::task_arena(workers).execute([&] { tbb::parallel_for(range, run); });
  }
  return true;
}

void ForEachIndex(int count, const std::function<void(int)>& body) {
  const auto run = [&body](std::int64_t index) { body(static_cast<int>(index)); };
  if (ParallelFor(0, count, run, 1)) return;
  for (int index = 0; index < count; ++index) body(index);
}

}  // namespace host
