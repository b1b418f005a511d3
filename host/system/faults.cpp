/*
 * Keeps a list of injected failures that host code consumes by asking whether a call fails now.
 * Both queries end in UseUp, which takes the first matching entry in order of injection. Spent
 * entries stay in the list with zero times until MakeNothingFail.
 */
#include "host/system/faults.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace host {
namespace {

struct Provoked {
  Fault fault;
  std::int32_t type;
  int times;
};

std::atomic<bool> any_provoked = false;
std::mutex mutex;
std::vector<Provoked> provoked;

// Returns the type that the failure was injected with.
std::optional<std::int32_t> UseUp(Fault fault, std::int32_t type) {
  std::lock_guard lock(mutex);
  for (Provoked& entry : provoked) {
    if (entry.fault != fault || entry.times == 0) continue;
    if (entry.type != kAnyType && type != kAnyType && entry.type != type) continue;
    // An entry with kAlways is not counted down, so it also hides later entries that match the
    // same calls.
    if (entry.times != kAlways) --entry.times;
    return entry.type;
  }
  return std::nullopt;
}

}  // namespace

void MakeFail(Fault fault, std::int32_t type, int times) {
  std::lock_guard lock(mutex);
  provoked.push_back({fault, type, times});
  any_provoked = true;
}

void MakeNothingFail() {
  std::lock_guard lock(mutex);
  provoked.clear();
  any_provoked = false;
}

bool FailsNow(Fault fault, std::int32_t type) {
  // The atomic flag spares callers the lock while nothing is injected.
  return any_provoked && UseUp(fault, type).has_value();
}

std::optional<std::int32_t> FailingType(Fault fault) {
  return UseUp(fault, kAnyType);
}

}  // namespace host
