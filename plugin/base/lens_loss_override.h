// Overrides the light-loss preference for one thread, without touching the stored preferences.
#pragma once

#include <optional>

namespace kavel {

// While one exists, PrefsLensLoss returns `on` on the thread that made it. Scopes may nest.
class ScopedLensLossPref {
 public:
  explicit ScopedLensLossPref(bool on) : before_(current_) { current_ = on; }
  ~ScopedLensLossPref() { current_ = before_; }
  ScopedLensLossPref(const ScopedLensLossPref&) = delete;
  ScopedLensLossPref& operator=(const ScopedLensLossPref&) = delete;

  // Nullopt outside any scope.
  static std::optional<bool> Current() { return current_; }

 private:
  static inline thread_local std::optional<bool> current_;
  std::optional<bool> before_;
};

}  // namespace kavel
