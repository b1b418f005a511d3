// Parallel loops.
#pragma once

#include <cstdint>
#include <functional>

namespace host {

// Calls `body` once for every index in [begin, end) and returns when all calls are done. Workers
// take `chunk` indices at a time. Any thread; calls may nest. Returns false, without calling
// `body`, if the loop cannot run.
bool ParallelFor(std::int64_t begin, std::int64_t end,
                 const std::function<void(std::int64_t)>& body, std::int64_t chunk = 16);

// The same for the indices 0 to `count` - 1, one at a time; serial when the parallel loop fails.
void ForEachIndex(int count, const std::function<void(int)>& body);

// 0 uses every hardware thread; 1 runs the indices in order.
void SetWorkerCount(int count);

}  // namespace host
