// The registered commands and the main menu, as the user sees them. To run a command, see
// CallCommand. Main thread.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "host/plugins/command_data.h"

namespace host {

struct Command {
  String name;
  std::int32_t flags = 0;
  std::shared_ptr<const BaseBitmap> icon;
  String help;
  std::unique_ptr<CommandData> data;
};

// Returns null for an unknown id.
const Command* FindCommand(std::int32_t id);
// The CMD_ bits for the active document; 0 for an unknown id.
std::int32_t GetCommandState(std::int32_t id);
// Asks the command to reopen its dialog. Returns false for an unknown id.
bool RestoreCommandLayout(std::int32_t id, void* saved = nullptr);

struct MainMenuEntry {
  std::int32_t id = 0;
  String name;

  friend bool operator==(const MainMenuEntry&, const MainMenuEntry&) = default;
};
// The module's object types, then its commands, each sorted by id. Hidden ones are left out.
std::vector<MainMenuEntry> MainMenu();

void ForgetCommands();

}  // namespace host
