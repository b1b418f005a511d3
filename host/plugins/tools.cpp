/*
 * Owns the registered tools, each together with its settings. Registration stores a tool first and
 * then lets it fill its settings in place; activation asks the tool for its state before the
 * document changes.
 */
#include "host/plugins/tools.h"

#include <map>
#include <utility>

#include "host/loop/events.h"
#include "host/plugins/guard.h"
#include "host/plugins/registry.h"
#include "host/scene/document.h"

namespace host {
namespace {

using Tools = std::map<std::int32_t, Tool>;

Tools& TheTools() {
  static Tools tools;
  return tools;
}

// A null tool counts as disabled, so ActivateTool can pass on the result of FindTool unchecked.
bool IsEnabled(const Tool* tool, BaseDocument& document) {
  return tool != nullptr && CallModule("DescriptionToolData::GetState", [&] {
           return (tool->data->GetState(&document) & CMD_ENABLED) != 0;
         });
}

}  // namespace

bool RegisterToolPlugin(ToolRegistration registration) {
  const std::int32_t id = registration.id;
  // The Move tool's id is reserved: it has no entry in the map, and ActivateTool accepts it
  // without a lookup.
  const bool valid = registration.tool != nullptr && registration.tool->GetToolPluginId() == id &&
                     id != kMoveTool && !TheTools().contains(id);
  if (!AcceptRegistration(registration.name, id, valid)) return false;
  // The reference, like the pointers from FindTool, stays valid while more tools are added,
  // because map entries do not move.
  Tool& tool = TheTools()[id] = {.name = std::move(registration.name),
                                 .flags = registration.flags,
                                 .icon = CopyIcon(registration.icon),
                                 .help = std::move(registration.help),
                                 .data = std::move(registration.tool),
                                 .settings = BaseContainer(id)};
  CallModule("DescriptionToolData::InitDefaultSettings",
             [&] { tool.data->InitDefaultSettings(tool.settings); });
  return true;
}

Tool* FindTool(std::int32_t id) {
  const auto found = TheTools().find(id);
  return found == TheTools().end() ? nullptr : &found->second;
}

bool ActivateTool(BaseDocument& document, std::int32_t id) {
  if (id != kMoveTool && !IsEnabled(FindTool(id), document)) return false;
  document.SetActiveTool(id);
  EventAdd();
  return true;
}

void ForgetTools() {
  // Emptied first, because a tool's destructor may look tools up.
  const Tools forgotten = std::exchange(TheTools(), {});
}

}  // namespace host
