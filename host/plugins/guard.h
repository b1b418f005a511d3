// Guards calls into a module. An exception that escapes a callback aborts the run and names the
// callback, since it would crash the real application too.
#pragma once

#include <exception>
#include <string>
#include <utility>

namespace host {

// Prints the reason to stderr and aborts.
[[noreturn]] void EndRun(const std::string& reason);
[[noreturn]] void EndRunAfter(const char* callback, const char* exception);

template <class Call>
decltype(auto) CallModule(const char* callback, Call&& call) {
  try {
    return std::forward<Call>(call)();
  } catch (const std::exception& error) {
    EndRunAfter(callback, error.what());
  } catch (...) {
    EndRunAfter(callback, "unknown exception type");
  }
}

}  // namespace host
