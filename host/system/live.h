// Counts of live host objects by kind, with which tests detect leaks.
#pragma once

#include <atomic>
#include <map>
#include <string>

namespace host {

// A member of every counted class. Any thread.
class LiveCount {
 public:
  // `kind` is a string literal.
  explicit LiveCount(const char* kind);
  ~LiveCount();
  LiveCount(const LiveCount&) = delete;
  LiveCount& operator=(const LiveCount&) = delete;

 private:
  std::atomic<int>& count_;
};

// Omits kinds whose count is zero.
std::map<std::string, int> LiveObjects();

}  // namespace host
