/*
 * Keeps the registry of custom GUIs and carries messages from an embedded GUI to the dialog around
 * it. Registration takes two steps: InstallCustomGuiLibrary reserves the id with a null entry,
 * then RegisterCustomGuiPlugin fills it. FindCustomGui skips entries that are still null.
 */
#include "host/dialogs/custom_gui.h"

#include <map>

#include "host/dialogs/panel.h"
#include "host/plugins/description.h"
#include "host/plugins/registry.h"

namespace host {
namespace {

// By id; null while only the library is installed.
std::map<std::int32_t, std::unique_ptr<CustomGuiData>>& TheGuis() {
  static std::map<std::int32_t, std::unique_ptr<CustomGuiData>> guis;
  return guis;
}

}  // namespace

bool iCustomGui::SendValue(const GeData& value, bool in_drag) {
  BaseContainer action(BFM_ACTION);
  action.SetData(BFM_ACTION_VALUE, value);
  if (in_drag) action.SetData(BFM_ACTION_INDRAG, true);
  return SendParentMessage(std::move(action));
}

bool iCustomGui::SendLayoutChanged() {
  return SendParentMessage(BaseContainer(BFM_LAYOUT_CHANGED));
}

// The message carries the id of the gadget that holds the GUI, so the outer dialog can treat the
// GUI like a gadget of its own. Without a parent the result is false.
bool iCustomGui::SendParentMessage(BaseContainer message) {
  const Panel* panel = Panel::Of(*this);
  if (panel == nullptr || !panel->IsEmbedded()) return false;
  message.SetData(BFM_ACTION_ID, panel->Holder()->Id());
  return panel->Holder()->GetPanel()->SendMessage(message);
}

bool InstallCustomGuiLibrary(std::int32_t gui_id) {
  if (!AcceptRegistration("Custom GUI library", gui_id, !TheGuis().contains(gui_id))) return false;
  TheGuis()[gui_id] = nullptr;
  return true;
}

bool RegisterCustomGuiPlugin(const String& name, std::unique_ptr<CustomGuiData> gui) {
  const std::int32_t id = gui == nullptr ? 0 : gui->GetId();
  const auto library = TheGuis().find(id);
  // The id must have been installed and its entry must still be null, so a second GUI cannot
  // replace the first.
  const bool valid = gui != nullptr && library != TheGuis().end() && library->second == nullptr;
  if (!AcceptRegistration(name, id, valid)) return false;
  library->second = std::move(gui);
  return true;
}

const CustomGuiData* FindCustomGui(const BaseContainer& settings) {
  const GeData named = settings.GetData(DESC_CUSTOM_GUI);
  for (const auto& [id, gui] : TheGuis()) {
    if (gui == nullptr) continue;
    // An entry that names a GUI is matched by id or symbol and does not fall back to the data
    // type. By data type the smallest id wins, as the map is sorted.
    if (named.IsNil() ? gui->GetResourceDataType() == settings.GetInt32(DESC_DATA_TYPE)
                      : named == GeData(id) || named == GeData(gui->GetResourceSym())) {
      return gui.get();
    }
  }
  return nullptr;
}

void ForgetCustomGuis() {
  TheGuis().clear();
}

}  // namespace host
