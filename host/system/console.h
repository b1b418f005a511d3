// Reads back what was printed to the console. Any thread.
#pragma once

#include <string>
#include <vector>

namespace host {

struct ConsoleLine {
  std::string text;
  bool warning = false;

  friend bool operator==(const ConsoleLine&, const ConsoleLine&) = default;
};

// Every line since the console was cleared, in order.
std::vector<ConsoleLine> ConsoleLines();
void ClearConsole();

// Also writes every new line to stdout, and warnings to stderr.
void EchoConsole(bool on);

}  // namespace host
