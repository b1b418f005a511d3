// One run of the host, for a test, a script or the host program: starts the host, loads a module,
// advances time and shuts down. See also host/loop/loop.h (stepping the loop), host/driver/edits.h
// (user edits), host/system/console.h (printed lines) and host/system/faults.h (fault injection).
// Only one session may exist at a time; the thread that creates it becomes the main thread.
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
  // The file that keeps the preferences between sessions; if empty, they are not saved.
  Filename preferences;
  // The command line, including the program name. Configuration variables are read from it.
  std::vector<std::string> arguments;
  std::int32_t api_version = kOldestApiVersion;
};

class Session {
 public:
  explicit Session(SessionOptions options = {});
  ~Session() { End(); }
  Session(const Session&) = delete;
  Session& operator=(const Session&) = delete;

  // Both return the error, or an empty string on success.
  std::string LoadModule(const Filename& library);
  std::string LinkModule(const ModuleFunctions& functions, const Filename& folder);

  // Returns the module's result, or false if no module is loaded.
  bool SendMessage(std::int32_t id, void* data = nullptr);
  // Sends the session's command line to the module. May be called repeatedly.
  void SendCommandLine();
  // Notifies the module that all modules have started.
  void SendAllStarted() { SendMessage(kMessageAllStarted); }

  // Shuts down the module, the documents and the loop, clears registrations and injected faults,
  // and saves the preferences. Returns the leaks: host objects created in this session that are
  // still alive, counted by kind.
  // Prompts that found no answer are counted too, as "unanswered prompt".
  std::map<std::string, int> End();

 private:
  SessionOptions options_;
  std::map<std::string, int> alive_before_;
  std::unique_ptr<Module> module_;
  bool ended_ = false;
};

}  // namespace host
