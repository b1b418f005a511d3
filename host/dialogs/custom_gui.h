// Editors that a module provides for parameters of its own data types. The attribute manager embeds
// one for each such parameter that it shows. Main thread.
#pragma once

#include <memory>

#include "host/dialogs/dialog.h"

namespace host {

// The value of a parameter over all selected nodes.
struct TriState {
  GeData value;        // of the first
  bool mixed = false;  // the others differ
};

// A dialog inside another. It is laid out and initialised like any dialog, but never opened.
class iCustomGui : public GeDialog {
 public:
  // It gets at least this size.
  virtual int CustomGuiWidth() { return 0; }
  virtual int CustomGuiHeight() { return 0; }
  // Called whenever the value or the selection changes.
  virtual bool SetData(const TriState& state) = 0;
  virtual TriState GetData() = 0;

  // Reports an edit to the parent. The values of a drag and the final one are one undo step.
  bool SendValue(const GeData& value, bool in_drag = false);
  // CustomGuiHeight has changed.
  bool SendLayoutChanged();

 private:
  bool SendParentMessage(BaseContainer message);
};

class CustomGuiData {
 public:
  virtual ~CustomGuiData() = default;

  virtual std::int32_t GetId() const = 0;
  // The name of the GUI in description files.
  virtual const char* GetResourceSym() const = 0;
  // The data type that it edits.
  virtual std::int32_t GetResourceDataType() const = 0;
  // `settings` are those of the description's entry. May return null.
  virtual std::unique_ptr<iCustomGui> Alloc(const BaseContainer& settings) const = 0;
};

// Publishes the calls of a GUI to other modules; needed before the GUI is registered. Both return
// false, with a console warning, if the host refuses or the id is taken.
[[nodiscard]] bool InstallCustomGuiLibrary(std::int32_t gui_id);
[[nodiscard]] bool RegisterCustomGuiPlugin(const String& name, std::unique_ptr<CustomGuiData> gui);

// The GUI that a description's entry names, else the first for its data type. Null without one.
const CustomGuiData* FindCustomGui(const BaseContainer& settings);
void ForgetCustomGuis();

}  // namespace host
