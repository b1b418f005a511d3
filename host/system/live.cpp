#include "host/system/live.h"

#include <array>
#include <atomic>
#include <cstdlib>

namespace host {
namespace {

// Found by the address of its name, without a lock: every node that is made passes here. A name
// that exists at several addresses has several counters.
struct Counter {
  std::atomic<const char*> kind = nullptr;
  std::atomic<int> alive = 0;
};

// Has no destructor: modules hold host objects in statics, which may outlive the host's statics.
constinit std::array<Counter, 128> counters;

Counter& CounterOf(const char* kind) {
  for (Counter& counter : counters) {
    const char* owner = counter.kind;
    if (owner == nullptr && counter.kind.compare_exchange_strong(owner, kind)) return counter;
    if (owner == kind) return counter;
  }
  std::abort();  // there are more counted classes than counters
}

}  // namespace

LiveCount::LiveCount(const char* kind) : count_(CounterOf(kind).alive) {
  ++count_;
}

LiveCount::~LiveCount() {
  --count_;
}

std::map<std::string, int> LiveObjects() {
  std::map<std::string, int> alive;
  for (const Counter& counter : counters) {
    if (const int count = counter.alive; count != 0) alive[counter.kind.load()] += count;
  }
  return alive;
}

}  // namespace host
