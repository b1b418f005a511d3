// Runs a check in a locale with a decimal comma, as used by many users' applications.
#pragma once

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <stdexcept>
#include <string>

#include "tests/support/scratch_folder.h"

namespace kavel {

// Generates such a locale, since the machine may have none, and switches this process to it.
inline void SwitchToDecimalComma(const ScratchFolder& folder) {
  folder.Write("characters", "<escape_char> /\nCHARMAP\n<U002C> /x2c\nEND CHARMAP\n");
  folder.Write(
      "source",
      "LC_NUMERIC\ndecimal_point \",\"\nthousands_sep \"\"\ngrouping -1\nEND LC_NUMERIC\n");
  // localedef warns about every category that the source omits.
  const std::string make = "cd '" + folder.Path().string() +
                           "' && localedef --quiet --no-archive -c -f ./characters -i ./source "
                           "./comma 2>/dev/null";
  setenv("LOCPATH", folder.Path().c_str(), 1);
  if (std::system(make.c_str()) < 0 || std::setlocale(LC_NUMERIC, "comma") == nullptr) {
    throw std::runtime_error("no locale with a decimal comma");
  }
}

// Runs the check in a child process, so that the locale does not affect other tests. Failures are
// printed as usual.
inline void ExpectWithDecimalComma(const std::function<void()>& check) {
  const ScratchFolder folder;
  const auto run = [&]() noexcept {
    SwitchToDecimalComma(folder);
    check();
    std::fflush(stdout);
    std::_Exit(testing::Test::HasFailure() ? 1 : 0);
  };
  std::fflush(stdout);
  const pid_t child = fork();
  if (child == 0) run();
  int status = -1;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
}

}  // namespace kavel
