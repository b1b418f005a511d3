// Modules: shared libraries that extend the host. A module defines the three functions below; the
// entry point that the host calls is compiled into it and leads to them. Main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "host/values/container.h"

// Registers the module's classes. False: the module does not run.
bool PluginStart();
void PluginEnd();
// Whether the module took the message.
bool PluginMessage(std::int32_t id, void* data);

namespace host {

struct ModuleFunctions {
  bool (*start)() = nullptr;
  void (*end)() = nullptr;
  bool (*message)(std::int32_t id, void* data) = nullptr;
};

// What the host asks of the entry point.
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
  kMessageCommandLine = 1002,  // with a CommandLine, or with nothing
  kMessageAllStarted = 450000215,
};

// Entries may be null.
struct CommandLine {
  std::int32_t argc = 0;
  char** argv = nullptr;
};

// The oldest host that modules of this kind run in.
inline constexpr std::int32_t kOldestApiVersion = 26000;
std::int32_t GetApiVersion();
void SetApiVersion(std::int32_t version);

// The entry point's side of a module's life. A host may start it several times; the last end
// counts.
class ModuleEntry {
 public:
  explicit ModuleEntry(const ModuleFunctions& functions) : functions_(functions) {}
  std::int32_t Answer(std::int32_t action, void* p1, void* p2);

 private:
  ModuleFunctions functions_;
  int starts_ = 0;
};

// A static object of the module: its id and the frameworks that it needs, known to the host while
// the library is loaded.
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
// Of the module that was loaded last; null without one.
const ModuleIdentity* LoadedIdentity();

// A module in use. At most one at a time.
class Module {
 public:
  // Both load and start it. Null when it does not run, and then `refusal` says why.
  static std::unique_ptr<Module> Load(const Filename& library, std::string& refusal);
  // A module whose functions are linked into the program; `folder` is where its files lie.
  static std::unique_ptr<Module> Link(const ModuleFunctions& functions, const Filename& folder,
                                      std::string& refusal);
  // Ends it, drops what it registered and unloads it.
  ~Module();
  Module(const Module&) = delete;
  Module& operator=(const Module&) = delete;

  // The module's answer.
  bool Message(std::int32_t id, void* data = nullptr);

 private:
  using EntryFunction = std::function<std::int32_t(std::int32_t action, void* p1, void* p2)>;

  Module(EntryFunction entry, void* library) : entry_(std::move(entry)), library_(library) {}
  // Answers why it does not run; nothing when it does.
  std::string Start(const Filename& folder);
  std::int32_t Call(std::int32_t action, void* p1 = nullptr, void* p2 = nullptr);

  EntryFunction entry_;
  void* library_;
  bool initialised_ = false;
};

}  // namespace host
