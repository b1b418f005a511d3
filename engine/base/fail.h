// How an operation says why it failed, when its caller gives a place for the reason.
#pragma once

#include <string>
#include <utility>

namespace kavel {

// Puts the reason into `error`, when given. Always false, for the caller to return.
inline bool Fail(std::string* error, std::string reason) {
  if (error != nullptr) *error = std::move(reason);
  return false;
}

}  // namespace kavel
