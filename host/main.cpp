// The headless host program: loads the module installed next to it, passes it the arguments, runs
// the loop until the module's work is done, and prints the console output.
#include <algorithm>
#include <iostream>

#include "host/dialogs/desktop.h"
#include "host/driver/session.h"
#include "host/loop/background_work.h"
#include "host/system/command_line.h"
#include "host/system/console.h"

namespace {

using host::Filename;

constexpr char kHelp[] =
    "kavel-host [ARGUMENTS]\n"
    "Runs the module in \"plugins\" beside this program without a window, passes it the\n"
    "arguments, prints its console output and exits when it is idle. Preferences are saved\n"
    "beside the program. The exit code is 1 if the module does not run, or if what the\n"
    "arguments ask for fails.\n";

// Returns the first module by name in "plugins/*/", or an empty path if there is none.
Filename FindModule(const Filename& folder) {
  std::vector<Filename> found;
  std::error_code error;
  for (const auto& plugin : std::filesystem::directory_iterator(folder, error)) {
    std::error_code no_folder;
    for (const auto& file : std::filesystem::directory_iterator(plugin.path(), no_folder)) {
      if (file.path().extension() == ".so") found.push_back(file.path());
    }
  }
  return found.empty() ? Filename() : *std::min_element(found.begin(), found.end());
}

int Run(const std::vector<std::string>& arguments) {
  const Filename here = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const Filename module = FindModule(here / "plugins");
  if (module.empty()) {
    std::cerr << "There is no module in " << (here / "plugins").string()
              << ". Put one there, in a folder of its own.\n";
    return 1;
  }
  host::EchoConsole(true);
  host::Session session({.clock = host::ClockMode::kReal,
                         .preferences = here / "preferences",
                         .arguments = arguments});
  const std::string refusal = session.LoadModule(module);
  if (!refusal.empty()) {
    std::cerr << module.string() << ": " << refusal << "\n";
    return 1;
  }
  session.SendCommandLine();
  session.SendAllStarted();
  // A window that the module opened is driven by its own timer.
  while (!host::OpenWindows().empty()) host::RunFor(100);
  host::RunUntilWorkIsDone();
  for (const std::string& failure : host::CommandLineFailures()) std::cerr << failure << "\n";
  return host::CommandLineFailures().empty() ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
  const std::vector<std::string> arguments(argv, argv + argc);
  if (std::ranges::count(arguments, "--help") + std::ranges::count(arguments, "-h") > 0) {
    std::cout << kHelp;
    return 0;
  }
  try {
    return Run(arguments);
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
}
