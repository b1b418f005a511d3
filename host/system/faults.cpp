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
  if (!any_provoked) return false;
  std::lock_guard lock(mutex);
  for (Provoked& entry : provoked) {
    if (entry.fault != fault || entry.times == 0) continue;
    if (entry.type != kAnyType && entry.type != type) continue;
    if (entry.times != kAlways) --entry.times;
    return true;
  }
  return false;
}

}  // namespace host
