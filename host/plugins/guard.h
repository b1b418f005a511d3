// Calls into a module. An exception that leaves one ends the run and names the callback: the real
// application would go down with it too.
#pragma once

#include <exception>
#include <utility>

namespace host {

[[noreturn]] void EndRun(const char* callback, const char* what);

template <class Call>
decltype(auto) CallModule(const char* callback, Call&& call) {
  try {
    return std::forward<Call>(call)();
  } catch (const std::exception& error) {
    EndRun(callback, error.what());
  } catch (...) {
    EndRun(callback, "an exception of no known type");
  }
}

}  // namespace host
