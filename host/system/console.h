// The console's other side: what was printed. Any thread.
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

// Also writes every new line to the program's own output, warnings to its error output.
void EchoConsole(bool on);

}  // namespace host
