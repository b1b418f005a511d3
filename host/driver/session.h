// One run of the host, for a test, a script or the program around it: it starts the host, loads a
// module, lets time pass and ends everything again. The steps of its loop are in host/loop/loop.h,
// what a user does to a scene in host/driver/edits.h, what was printed in host/system/console.h,
// failures to provoke in host/system/faults.h. One at a time; the thread that makes it is the main
// one.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/loop/loop.h"
#include "host/plugins/module.h"

namespace host {

struct SessionOptions {
  ClockMode clock = ClockMode::kStepped;
  // Where the preferences are kept from one session to the next; empty: nowhere.
  Filename preferences;
  // The command line, from the program's name on. Configuration variables are read from it.
  std::vector<std::string> arguments;
  std::int32_t api_version = kOldestApiVersion;
};

class Session {
 public:
  explicit Session(SessionOptions options = {});
  ~Session() { End(); }
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;

  // Both answer why the module does not run; nothing when it does.
  std::string LoadModule(const Filename& library);
  std::string LinkModule(const ModuleFunctions& functions, const Filename& folder);

  // The module's answer; false without a module.
  bool SendMessage(std::int32_t id, void* data = nullptr);
  // Hands the session's command line to the module. May come again.
  void SendCommandLine();
  // Tells the module that every module runs.
  void SendAllStarted() { SendMessage(kMessageAllStarted); }

  // Ends the module, the documents and the loop, forgets what was registered and what was to fail,
  // and saves the preferences. Answers which host objects that came to life in this session are
  // still alive, and how many of each kind.
  std::map<std::string, int> End();

 private:
  SessionOptions options_;
  std::map<std::string, int> alive_before_;
  std::unique_ptr<Module> module_;
  bool ended_ = false;
};

}  // namespace host
