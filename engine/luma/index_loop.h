// How the luma map spreads its work over threads; the caller supplies the loop.
#pragma once

#include <functional>

namespace kavel {

// Calls `body` once for each index below `count`, in any order and on any threads, and returns when
// all calls are done.
using IndexLoop = void (*)(int count, const std::function<void(int)>& body);

}  // namespace kavel
