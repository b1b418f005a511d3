#include "host/system/live.h"

#include <mutex>

namespace host {
namespace {

struct Counts {
  std::mutex mutex;
  std::map<std::string, int, std::less<>> alive;
};

// Never destroyed: modules hold host objects in statics, which may outlive the host's statics.
Counts& TheCounts() {
  static Counts& counts = *new Counts;
  return counts;
}

}  // namespace

LiveCount::LiveCount(const char* kind) {
  std::lock_guard lock(TheCounts().mutex);
  auto& alive = TheCounts().alive;
  const auto found = alive.find(std::string_view(kind));
  count_ = found != alive.end() ? &found->second : &alive[kind];
  ++*count_;
}

LiveCount::~LiveCount() {
  std::lock_guard lock(TheCounts().mutex);
  --*count_;
}

std::map<std::string, int> LiveObjects() {
  std::lock_guard lock(TheCounts().mutex);
  std::map<std::string, int> alive;
  for (const auto& [kind, count] : TheCounts().alive) {
    if (count != 0) alive[kind] = count;
  }
  return alive;
}

}  // namespace host
