/*
 * Keeps the registered commands in one map ordered by id, and builds the main menu from it and the
 * registered object types. RegisterCommandPlugin moves a command into the map, the other functions
 * look it up there by id, and ForgetCommands empties it. GetState, Execute, Message and
 * RestoreLayout are called through CallModule, so an exception from one of them ends the run
 * instead of reaching the caller.
 */
#include "host/plugins/commands.h"

#include <map>
#include <utility>

#include "host/plugins/guard.h"
#include "host/plugins/object_data.h"
#include "host/plugins/registry.h"
#include "host/scene/document.h"

namespace host {
namespace {

using Commands = std::map<std::int32_t, Command>;

Commands& TheCommands() {
  static Commands commands;
  return commands;
}

}  // namespace

bool RegisterCommandPlugin(CommandRegistration registration) {
  const bool valid = registration.command != nullptr && !TheCommands().contains(registration.id);
  if (!AcceptRegistration(registration.name, registration.id, valid)) return false;
  TheCommands()[registration.id] = {.name = std::move(registration.name),
                                    .flags = registration.flags,
                                    .icon = CopyIcon(registration.icon),
                                    .help = std::move(registration.help),
                                    .data = std::move(registration.command)};
  return true;
}

// The pointer stays valid while further commands are registered, since a std::map does not move
// its entries. ForgetCommands invalidates it.
const Command* FindCommand(std::int32_t id) {
  const auto found = TheCommands().find(id);
  return found == TheCommands().end() ? nullptr : &found->second;
}

std::int32_t GetCommandState(std::int32_t id) {
  const Command* command = FindCommand(id);
  if (command == nullptr) return 0;
  return CallModule("CommandData::GetState",
                    [&] { return command->data->GetState(GetActiveDocument(), nullptr); });
}

bool CallCommand(std::int32_t id) {
  // An unknown id has state 0, so this test covers it as well as a disabled command. A state of
  // CMD_VALUE alone is ticked but lacks the enabled bit, so the command does not run.
  if ((GetCommandState(id) & CMD_ENABLED) == 0) return false;
  return CallModule("CommandData::Execute",
                    [&] { return FindCommand(id)->data->Execute(GetActiveDocument(), nullptr); });
}

bool SendCommandMessage(std::int32_t id, std::int32_t type, void* data) {
  const Command* command = FindCommand(id);
  return command != nullptr &&
         CallModule("CommandData::Message", [&] { return command->data->Message(type, data); });
}

bool RestoreCommandLayout(std::int32_t id, void* saved) {
  const Command* command = FindCommand(id);
  return command != nullptr && CallModule("CommandData::RestoreLayout",
                                          [&] { return command->data->RestoreLayout(saved); });
}

std::vector<MainMenuEntry> MainMenu() {
  std::vector<MainMenuEntry> menu;
  for (const NodeClass* object : NodeClassesOf(NodeKind::kObject)) {
    // A class without an allocate function does not count as the module's and stays out of the
    // menu.
    const bool of_module = object->allocate != nullptr;
    if (of_module && (object->info & PLUGINFLAG_HIDE) == 0) {
      menu.push_back({object->type, object->name});
    }
  }
  // The map iterates in ascending id order, so the commands need no sorting.
  for (const auto& [id, command] : TheCommands()) {
    if ((command.flags & PLUGINFLAG_HIDE) == 0) menu.push_back({id, command.name});
  }
  return menu;
}

void ForgetCommands() {
  // Emptied first, because a command's destructor may look commands up.
  const Commands forgotten = std::exchange(TheCommands(), {});
}

}  // namespace host
