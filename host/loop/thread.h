// The thread object that long host calls poll to learn whether they should stop.
#pragma once

#include "host/values/string.h"

namespace host {

class BaseThread {
 public:
  virtual ~BaseThread() = default;

  // True when the work should stop. A render polls it on the thread that called the render.
  virtual bool TestBreak() { return false; }
  virtual void Main() {}
  virtual String GetThreadName() const { return {}; }
};

// Null never asks to stop.
inline bool AsksToStop(BaseThread* thread) {
  return thread != nullptr && thread->TestBreak();
}

}  // namespace host
