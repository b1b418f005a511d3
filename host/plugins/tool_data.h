// Tools: while one is active in a document, it gets the pointer input of the document's views and
// draws into them. Main thread.
#pragma once

#include <memory>

#include "host/pictures/bitmap.h"
#include "host/plugins/command_data.h"
#include "host/plugins/object_data.h"
#include "host/viewport/editor_window.h"

namespace host {

// `settings` is the container that the host keeps for the tool and that the user edits.
class DescriptionToolData {
 public:
  virtual ~DescriptionToolData() = default;

  virtual std::int32_t GetToolPluginId() const = 0;
  // The name of the description of its settings.
  virtual String GetResourceSymbol() const = 0;
  virtual void InitDefaultSettings(BaseContainer& /*settings*/) {}
  // Without CMD_ENABLED the tool cannot be activated.
  virtual std::int32_t GetState(BaseDocument* /*document*/) { return CMD_ENABLED; }

  // A press that no scene hook used. Returns whether the tool did.
  virtual bool MouseInput(BaseDocument& /*document*/, BaseContainer& /*settings*/,
                          BaseDraw& /*view*/, EditorWindow& /*window*/,
                          const BaseContainer& /*message*/) {
    return false;
  }
  // Last in every redraw, with flags 0.
  virtual void Draw(BaseDocument& /*document*/, BaseContainer& /*settings*/, BaseDraw& /*view*/,
                    const BaseDrawHelp& /*help*/, std::int32_t /*flags*/) {}
  // At every pointer move over a view, and once without document and view when the pointer leaves.
  virtual bool GetCursorInfo(BaseDocument* /*document*/, BaseContainer& /*settings*/,
                             BaseDraw* /*view*/, double /*x*/, double /*y*/,
                             BaseContainer& /*result*/) {
    return true;
  }
};

struct ToolRegistration {
  std::int32_t id = 0;
  String name;
  std::int32_t flags = 0;
  const BaseBitmap* icon = nullptr;  // copied; may be null
  String help;
  std::unique_ptr<DescriptionToolData> tool;  // destroyed just before the module is unloaded
};
// Returns false, with a console warning, if the tool is null or has another id, or the id is taken.
[[nodiscard]] bool RegisterToolPlugin(ToolRegistration registration);

}  // namespace host
