// Commands: menu entries of a module that can also be called by id. Main thread.
#pragma once

#include <cstdint>
#include <memory>

#include "host/values/string.h"

namespace host {

class BaseBitmap;
class BaseDocument;
class GeDialog;

// Bits of CommandData::GetState.
inline constexpr std::int32_t CMD_VALUE = 1;  // the menu entry is ticked
inline constexpr std::int32_t CMD_ENABLED = 1 << 30;

// `document` is the active one and `parent` the calling dialog; both may be null.
class CommandData {
 public:
  virtual ~CommandData() = default;

  virtual bool Execute(BaseDocument* document, GeDialog* parent) = 0;
  virtual std::int32_t GetState(BaseDocument* /*document*/, GeDialog* /*parent*/) {
    return CMD_ENABLED;
  }
  // Reopens the command's dialog as part of a saved window layout.
  virtual bool RestoreLayout(void* /*saved*/) { return true; }
  // See SendCommandMessage. Returns whether it was handled.
  virtual bool Message(std::int32_t /*type*/, void* /*data*/) { return false; }
};

struct CommandRegistration {
  std::int32_t id = 0;
  String name;
  std::int32_t flags = 0;            // PLUGINFLAG_HIDE keeps it out of the menu
  const BaseBitmap* icon = nullptr;  // copied; may be null
  String help;
  std::unique_ptr<CommandData> command;  // destroyed just before the module is unloaded
};
// Returns false, with a console warning, if the command is null or the id is taken.
[[nodiscard]] bool RegisterCommandPlugin(CommandRegistration registration);

// Runs a command on the active document, hidden or not, and returns its result. Returns false if
// the id is unknown or the command is disabled.
bool CallCommand(std::int32_t id);

// Passes a message of the module's own to a command and returns its answer; false for an unknown
// id.
bool SendCommandMessage(std::int32_t id, std::int32_t type, void* data);

}  // namespace host
