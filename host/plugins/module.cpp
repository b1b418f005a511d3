/*
 * Takes a module through its life, and also implements the entry point that receives the host's
 * calls. Load and Link each build an `entry_` function, and Start sends the init action, the
 * resource message and the start action through it, in that order. ModuleEntry::Dispatch is the
 * receiving end and passes the calls on to the three module functions. The destructor ends the
 * module, drops its registrations and unloads it.
 */
#include "host/plugins/module.h"

#include <dlfcn.h>

#include <algorithm>

#include "host/plugins/description.h"
#include "host/plugins/guard.h"
#include "host/plugins/registration.h"
#include "host/system/system.h"

namespace host {
namespace {

using LibraryEntry = std::int32_t (*)(std::int32_t action, void* p1, void* p2, void* p3);

constexpr std::int32_t kRefused = -3;

std::int32_t api_version = kOldestApiVersion;

Filename& ModuleFolder() {
  static Filename folder;
  return folder;
}

std::vector<const ModuleIdentity*>& Identities() {
  static auto& identities = *new std::vector<const ModuleIdentity*>;  // outlives every module
  return identities;
}

// The dynamic loader's last error, without the library's file name.
std::string LinkerError(const Filename& library) {
  // dlerror clears the error it returns, so it is called just once.
  const char* error = dlerror();
  std::string reason = error == nullptr ? "unknown error" : error;
  const std::string name = library.string() + ": ";
  // "/a/b.so: undefined symbol: f" becomes "undefined symbol: f".
  if (reason.starts_with(name)) reason.erase(0, name.size());
  return reason;
}

}  // namespace

const Filename& GeGetPluginPath() {
  return ModuleFolder();
}

std::int32_t GetApiVersion() {
  return api_version;
}
void SetApiVersion(std::int32_t version) {
  api_version = version;
}

std::int32_t ModuleEntry::Dispatch(std::int32_t action, void* p1, void* p2) {
  switch (action) {
    case kActionInitSystem:
      // Only the first start checks the version: 25999 is refused, 26000 is accepted. A refused
      // start is not counted.
      if (starts_ == 0 && GetApiVersion() < kOldestApiVersion) return kRefused;
      ++starts_;
      return 1;
    case kActionStart:
      return functions_.start();
    case kActionEnd:
      // After two starts, the first end only lowers the count from 2 to 1; the second reaches 0
      // and shuts down. An end without a start does nothing.
      if (starts_ > 0 && --starts_ == 0) {
        functions_.end();
        GeResource::Free();
      }
      return 1;
    case kActionQuery:
      return 5;
    case kActionMessage: {
      // The id travels in the pointer value itself, as packed by Module::Message; `p1` must not be
      // dereferenced.
      const auto id = static_cast<std::int32_t>(reinterpret_cast<std::intptr_t>(p1));
      return functions_.message(id, p2) ? 1 : -1;
    }
    default:
      return -1;
  }
}

ModuleIdentity::ModuleIdentity(const char* id, std::initializer_list<const char*> frameworks)
    : id_(id), frameworks_(frameworks.begin(), frameworks.end()) {
  // For a static object in a shared library this runs inside dlopen, and the destructor normally
  // inside dlclose.
  Identities().push_back(this);
}

ModuleIdentity::~ModuleIdentity() {
  std::erase(Identities(), this);
}

const ModuleIdentity* LoadedIdentity() {
  return Identities().empty() ? nullptr : Identities().back();
}

std::unique_ptr<Module> Module::Load(const Filename& library, std::string& refusal) {
  // dlopen would search the system's library path for a name without a folder.
  const Filename file = std::filesystem::absolute(library);
  // RTLD_NOW makes a missing function fail here rather than at its first call. RTLD_LOCAL keeps
  // the module's symbols from resolving those of other libraries.
  void* handle = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
  if (handle == nullptr) {
    refusal = "The module cannot be loaded: " + LinkerError(file) + ".";
    return nullptr;
  }
  const auto entry = reinterpret_cast<LibraryEntry>(dlsym(handle, "c4d_main"));
  if (entry == nullptr) {
    refusal = "The library is not a module: it has no function c4d_main.";
    dlclose(handle);
    return nullptr;
  }
  // From here on the Module owns the handle, and its destructor closes it.
  std::unique_ptr<Module> module(new Module(
      [entry](std::int32_t action, void* p1, void* p2) { return entry(action, p1, p2, nullptr); },
      handle));
  refusal = module->Start(file.parent_path());
  // After a failed start, `module` is destroyed on return, which ends and unloads it.
  return refusal.empty() ? std::move(module) : nullptr;
}

std::unique_ptr<Module> Module::Link(const ModuleFunctions& functions, const Filename& folder,
                                     std::string& refusal) {
  std::unique_ptr<Module> module(new Module(
      [entry = ModuleEntry(functions)](std::int32_t action, void* p1, void* p2) mutable {
        // The lambda is mutable because Dispatch changes the start count kept inside it.
        return entry.Dispatch(action, p1, p2);
      },
      nullptr));
  refusal = module->Start(folder);
  return refusal.empty() ? std::move(module) : nullptr;
}

std::string Module::Start(const Filename& folder) {
  // Set before any call, because GeResource::Init looks for "res" in this folder.
  ModuleFolder() = folder;
  if (Call(kActionInitSystem) == kRefused) {
    return "The module needs a newer version of the application.";
  }
  // From now on the destructor sends the end action, even if a later step fails. A refused module
  // gets none.
  initialised_ = true;
  if (!Message(kMessageInitSystem)) {
    return "The module's resources are missing: the folder \"res\" must be beside it.";
  }
  if (Call(kActionStart) <= 0) return "The module refused to start.";
  return {};
}

// The order matters: registered objects may have their destructors in the library, so they must be
// gone before dlclose.
Module::~Module() {
  if (initialised_) Call(kActionEnd);
  ForgetRegistrations();
  ModuleFolder().clear();
  entry_ = nullptr;
  if (library_ != nullptr) dlclose(library_);
}

std::int32_t Module::Call(ModuleAction action, void* p1, void* p2) {
  return CallModule("c4d_main", [&] { return entry_(action, p1, p2); });
}

bool Module::Message(std::int32_t id, void* data) {
  return Call(kActionMessage, reinterpret_cast<void*>(std::intptr_t(id)), data) == 1;
}

}  // namespace host
