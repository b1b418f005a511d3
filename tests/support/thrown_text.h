// The message of an expected exception, for comparing in a test.
#pragma once

#include <stdexcept>
#include <string>

namespace kavel {

// Returns the text of the std::runtime_error that `call` throws, or "no error".
template <class Call>
std::string ThrownText(const Call& call) {
  try {
    call();
  } catch (const std::runtime_error& error) {
    return error.what();
  }
  return "no error";
}

}  // namespace kavel
