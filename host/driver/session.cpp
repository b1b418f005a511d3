/*
 * Takes the host from a clean start to a shutdown with a leak count. The constructor notes how
 * many host objects are alive and resets the console, prompts, pointer, loop and preferences that
 * sessions share. A module is then loaded or linked and receives its messages through SendMessage.
 * End takes things down in a fixed order and compares the objects still alive with the number
 * noted at the start.
 */
#include "host/driver/session.h"

#include "host/dialogs/desktop.h"
#include "host/plugins/registration.h"
#include "host/scene/document.h"
#include "host/system/answers.h"
#include "host/system/command_line.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "host/system/live.h"
#include "host/system/pointer.h"
#include "host/system/preferences.h"
#include "host/system/startup_folder.h"
#include "host/system/system.h"
#include "host/system/variables.h"

namespace host {

Session::Session(SessionOptions options)
    : options_(std::move(options)), alive_before_(LiveObjects()) {
  ClearConsole();
  ForgetCommandLineFailures();
  ResetPrompts();
  ReleasePointer();
  SetPointer({});
  StartLoop(options_.clock);
  SetApiVersion(options_.api_version);
  SetConfigurationVariables(options_.arguments);
  SetStartupWriteFolder(options_.preferences.parent_path());
  if (options_.preferences.empty()) {
    ForgetPreferences();
  } else {
    LoadPreferences(options_.preferences);
  }
}

std::string Session::LoadModule(const Filename& library) {
  std::string refusal;
  module_ = Module::Load(library, refusal);
  return refusal;
}

std::string Session::LinkModule(const ModuleFunctions& functions, const Filename& folder) {
  std::string refusal;
  module_ = Module::Link(functions, folder, refusal);
  return refusal;
}

bool Session::SendMessage(std::int32_t id, void* data) {
  return module_ != nullptr && module_->Message(id, data);
}

void Session::SendCommandLine() {
  // The entries point into the session's own strings, so nothing is copied. The closing null is
  // not counted: two arguments give a count of 2 and three entries.
  std::vector<char*> argv;
  for (std::string& argument : options_.arguments) argv.push_back(argument.data());
  argv.push_back(nullptr);
  CommandLine line{static_cast<std::int32_t>(options_.arguments.size()), argv.data()};
  SendMessage(kMessageCommandLine, &line);
}

std::map<std::string, int> Session::End() {
  // The destructor calls End again after an explicit call; the second one returns an empty map.
  if (ended_) return {};
  ended_ = true;
  ResetDesktop();
  SendMessage(kMessageEndActivity);
  StopLoop();
  CloseAllDocuments();
  // Unloaded after the dialogs, the loop and the documents, because their objects may still run
  // the module's code while they are destroyed.
  module_.reset();
  ForgetRegistrations();
  if (!options_.preferences.empty() && !SavePreferences(options_.preferences)) {
    ConsoleWarn(FormatText("The preferences of this run are lost: @ cannot be written.",
                           {options_.preferences.string()}));
  }
  ForgetPreferences();
  MakeNothingFail();
  ForbidChangesOffMain(false);

  std::map<std::string, int> left = LiveObjects();
  for (const auto& [kind, count] : alive_before_) {
    // A kind with 3 objects before and 5 now stays with 2; with 3 and 3 it is erased. A kind that
    // has vanished is created here at 0, goes negative and is erased too.
    if ((left[kind] -= count) <= 0) left.erase(kind);
  }
  if (UnansweredPrompts() > 0) left["unanswered prompt"] = UnansweredPrompts();
  return left;
}

}  // namespace host
