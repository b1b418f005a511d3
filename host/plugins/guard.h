// Calls into a module. An exception that leaves one ends the run and names the callback: the real
// application would go down with it too.
#pragma once

#include <exception>
#include <string>
#include <utility>

namespace host {

// Says why on the error stream.
[[noreturn]] void EndRun(const std::string& reason);
[[noreturn]] void EndRunAfter(const char* callback, const char* exception);

template <class Call>
decltype(auto) CallModule(const char* callback, Call&& call) {
  try {
    return std::forward<Call>(call)();
  } catch (const std::exception& error) {
    EndRunAfter(callback, error.what());
  } catch (...) {
    EndRunAfter(callback, "an exception of no known type");
  }
}

}  // namespace host
