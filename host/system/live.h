// How many host objects of each kind are alive: a test ends with none that it did not start with.
#pragma once

#include <map>
#include <string>

namespace host {

// A member of everything that is counted. Any thread.
class LiveCount {
 public:
  explicit LiveCount(const char* kind);
  ~LiveCount();
  LiveCount(const LiveCount&) = delete;
  LiveCount& operator=(const LiveCount&) = delete;

 private:
  int* count_;
};

// Kinds with none alive are left out.
std::map<std::string, int> LiveObjects();

}  // namespace host
