// Modules: shared libraries that extend the host. A module defines the three functions below; the
// entry point compiled into it dispatches the host's calls to them. Main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "host/values/container.h"

// Registers the module's classes. Returning false keeps the module from running.
bool PluginStart();
void PluginEnd();
// Returns whether the module handled the message.
bool PluginMessage(std::int32_t id, void* data);

namespace host {

struct ModuleFunctions {
  bool (*start)() = nullptr;
  void (*end)() = nullptr;
  bool (*message)(std::int32_t id, void* data) = nullptr;
};

// Requests from the host to the entry point.
enum ModuleAction : std::int32_t {
  kActionInitSystem = 1,
  kActionStart = 2,
  kActionEnd = 3,
  kActionQuery = 4,
  kActionMessage = 6,
};

enum ModuleMessage : std::int32_t {
  kMessageInitSystem = 1,
  kMessageEndActivity = 1001,
  kMessageCommandLine = 1002,  // data: CommandLine or null
  kMessageAllStarted = 450000215,
};

// Entries may be null.
struct CommandLine {
  std::int32_t argc = 0;
  char** argv = nullptr;
};

// The oldest host API version that modules support.
inline constexpr std::int32_t kOldestApiVersion = 26000;
std::int32_t GetApiVersion();
void SetApiVersion(std::int32_t version);

// Tracks a module's lifecycle for the entry point. The host may start a module several times; only
// the last matching end shuts it down.
class ModuleEntry {
 public:
  explicit ModuleEntry(const ModuleFunctions& functions) : functions_(functions) {}
  std::int32_t Dispatch(std::int32_t action, void* p1, void* p2);

 private:
  ModuleFunctions functions_;
  int starts_ = 0;
};

// A static object in each module that declares its id and required frameworks to the host while the
// library is loaded.
class ModuleIdentity {
 public:
  ModuleIdentity(const char* id, std::initializer_list<const char*> frameworks);
  ~ModuleIdentity();
  ModuleIdentity(const ModuleIdentity&) = delete;
  ModuleIdentity& operator=(const ModuleIdentity&) = delete;

  const std::string& Id() const { return id_; }
  const std::vector<std::string>& Frameworks() const { return frameworks_; }

 private:
  std::string id_;
  std::vector<std::string> frameworks_;
};
// Returns the identity of the most recently loaded module, or null if there is none.
const ModuleIdentity* LoadedIdentity();

// A running module. At most one exists at a time.
class Module {
 public:
  // Load and Link also start the module. On failure they return null and set `refusal` to the
  // error.
  static std::unique_ptr<Module> Load(const Filename& library, std::string& refusal);
  // For a module whose functions are linked into the program; `folder` holds its files.
  static std::unique_ptr<Module> Link(const ModuleFunctions& functions, const Filename& folder,
                                      std::string& refusal);
  // Ends the module, removes its registrations and unloads it.
  ~Module();
  Module(const Module&) = delete;
  Module& operator=(const Module&) = delete;

  // Returns the module's result.
  bool Message(std::int32_t id, void* data = nullptr);

 private:
  using EntryFunction = std::function<std::int32_t(std::int32_t action, void* p1, void* p2)>;

  Module(EntryFunction entry, void* library) : entry_(std::move(entry)), library_(library) {}
  // Returns the error, or an empty string on success.
  std::string Start(const Filename& folder);
  std::int32_t Call(ModuleAction action, void* p1 = nullptr, void* p2 = nullptr);

  EntryFunction entry_;
  void* library_;
  bool initialised_ = false;
};

}  // namespace host
