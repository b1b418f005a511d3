/*
 * Appends failure reasons as UTF-8 to one unlocked list, which callers read by reference until it
 * is cleared.
 */
#include "host/system/command_line.h"

#include "host/system/system.h"

namespace host {
namespace {

std::vector<std::string> failures;

}  // namespace

void FailCommandLine(const String& reason) {
  failures.push_back(reason.Utf8());
}

const std::vector<std::string>& CommandLineFailures() {
  return failures;
}

void ForgetCommandLineFailures() {
  failures.clear();
}

}  // namespace host
