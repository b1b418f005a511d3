/*
 * Collects printed lines in one list behind a mutex. Both print functions go through Print, which
 * stores and echoes a line under the same lock, so the echoed order matches the stored one.
 * Readers get a copy that later printing cannot change.
 */
#include "host/system/console.h"

#include <iostream>
#include <mutex>

#include "host/system/system.h"

namespace host {
namespace {

struct Console {
  std::mutex mutex;
  std::vector<ConsoleLine> lines;
  bool echo = false;
};

Console& TheConsole() {
  static Console& console = *new Console;  // never destroyed: threads may print at exit
  return console;
}

void Print(const String& line, bool warning) {
  Console& console = TheConsole();
  std::lock_guard lock(console.mutex);
  console.lines.push_back({line.Utf8(), warning});
  if (console.echo) (warning ? std::cerr : std::cout) << line.Utf8() << std::endl;
}

}  // namespace

void ConsolePrint(const String& line) {
  Print(line, false);
}
void ConsoleWarn(const String& line) {
  Print(line, true);
}

std::vector<ConsoleLine> ConsoleLines() {
  std::lock_guard lock(TheConsole().mutex);
  return TheConsole().lines;
}

void ClearConsole() {
  std::lock_guard lock(TheConsole().mutex);
  TheConsole().lines.clear();
}

void EchoConsole(bool on) {
  std::lock_guard lock(TheConsole().mutex);
  TheConsole().echo = on;
}

String FormatText(const String& format, std::initializer_list<String> values) {
  std::string text;
  auto value = values.begin();
  for (const char c : format.Utf8()) {
    // Once the values run out, a further '@' is copied as it stands, and surplus values are
    // ignored: "@ of @" with {"3"} gives "3 of @".
    if (c == '@' && value != values.end()) {
      text += (value++)->Utf8();
    } else {
      text += c;
    }
  }
  return text;
}

}  // namespace host
