// Loops spread over several threads.
#pragma once

#include <cstdint>
#include <functional>

namespace host {

// Calls `body` once for every index from `begin` up to `end`, on threads that take `chunk` indices
// at a time as they come free, and returns when all are done. Any thread, also nested. False when
// the loop cannot run; then `body` was not called.
bool ParallelFor(std::int64_t begin, std::int64_t end,
                 const std::function<void(std::int64_t)>& body, std::int64_t chunk = 16);

// 0: as many as the machine has. 1 runs the indices in their order.
void SetWorkerCount(int count);

}  // namespace host
