// Error reporting through an optional output parameter.
#pragma once

#include <string>
#include <utility>

namespace kavel {

// Stores `reason` in `error` unless that is null. Always returns false, for `return Fail(...)`.
inline bool Fail(std::string* error, std::string reason) {
  if (error != nullptr) *error = std::move(reason);
  return false;
}

}  // namespace kavel
