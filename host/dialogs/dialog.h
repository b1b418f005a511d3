// Dialogs: windows of gadgets that a module lays out and listens to. The object outlives its window
// and can be opened again. While it is closed, every gadget call does nothing and returns false or
// nullopt. Main thread.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "host/dialogs/gadget_options.h"
#include "host/dialogs/messages.h"

namespace host {

class Gadget;
class GeUserArea;
class Panel;
class TreeViewFunctions;
class iCustomGui;

enum class DialogType : std::int32_t { kModalResizeable = 11, kAsync = 20 };

struct DialogOpening {
  DialogType type = DialogType::kAsync;
  std::int32_t plugin_id = 0;
  PixelPoint placement = {-1, -1};  // the host's placement codes
  Size size;                        // holds unless the content needs more
  std::int32_t sub_id = 0;
};

class GeDialog {
 public:
  GeDialog() = default;
  // Closes the window without any callback.
  virtual ~GeDialog();
  GeDialog(const GeDialog&) = delete;
  GeDialog& operator=(const GeDialog&) = delete;

  // Every opening calls CreateLayout, then InitValues; it fails if either returns false.
  virtual bool CreateLayout() { return true; }
  virtual bool InitValues() { return true; }
  virtual bool CoreMessage(std::int32_t /*id*/, const BaseContainer& /*message*/) { return true; }
  // The user changed or pressed a gadget, or a user area sent an action. Setting a gadget from code
  // sends nothing.
  virtual bool Command(std::int32_t /*id*/, const BaseContainer& /*message*/) { return false; }
  // Asked for Escape and the close box. Returns whether the window may close.
  virtual bool AskClose() { return true; }
  // Waits while another callback of this window runs.
  virtual void Timer() {}
  // The window is gone.
  virtual void DestroyWindow() {}
  // Sees every key before the focused gadget does; returning true takes it. Pass what is not
  // handled to this implementation, which turns actions into Command calls.
  virtual bool Message(const BaseContainer& message, BaseContainer& result);

  // An open dialog stays as it is. A modal one returns once it has been closed.
  bool Open(const DialogOpening& opening);
  // Opens it as part of a saved window layout, at the size that it last had.
  bool RestoreLayout(std::int32_t plugin_id, std::int32_t sub_id, void* saved);
  // May be called from any callback. Does not ask AskClose.
  void Close();
  bool IsOpen() const { return panel_ != nullptr; }
  bool SetTitle(const String& title);
  // 0 stops the timer; so does closing.
  bool SetTimer(int milliseconds);

  // Gadgets go into the innermost group that was begun or flushed. The id 0 may repeat. `flags` are
  // the BFH_ and BFV_ constants; a width or size is a minimum.
  bool GroupBegin(std::int32_t id, std::int32_t flags, const GroupOptions& options = {});
  // Scrolls vertically when its content is higher than it is.
  bool ScrollGroupBegin(std::int32_t id, std::int32_t flags, Size size);
  bool GroupEnd();
  bool AddStaticText(std::int32_t id, std::int32_t flags, const String& text, int width = 0);
  // `placeholder` shows while the field is empty.
  bool AddEditText(std::int32_t id, std::int32_t flags, const String& placeholder = {});
  bool AddEditNumber(std::int32_t id, std::int32_t flags, int width);
  bool AddEditNumberArrows(std::int32_t id, std::int32_t flags, int width);
  bool AddSlider(std::int32_t id, std::int32_t flags, int width);
  bool AddCheckbox(std::int32_t id, std::int32_t flags, const String& text);
  bool AddButton(std::int32_t id, std::int32_t flags, const String& text);
  // With `type_ahead`, typing chooses the first child that starts with the typed letters.
  bool AddComboBox(std::int32_t id, std::int32_t flags, int width = 0, bool type_ahead = false);
  bool AddChild(std::int32_t combo_id, std::int32_t child_id, const String& text);
  bool FreeChildren(std::int32_t combo_id);
  bool AddSeparatorH();
  // Adds the gadget and attaches `area`, which stays the caller's and receives core messages.
  bool AddUserArea(std::int32_t id, std::int32_t flags, GeUserArea& area, Size size = {});
  // `rows` must outlive the window.
  bool AddTreeView(std::int32_t id, std::int32_t flags, int height, TreeViewFunctions& rows);
  // Returns the GUI, which lives until its group is flushed or the window closes; null on failure.
  iCustomGui* AddCustomGui(std::int32_t id, std::int32_t flags, std::unique_ptr<iCustomGui> gui);

  // Empties a group, which takes the gadgets added until LayoutChanged.
  bool LayoutFlushGroup(std::int32_t id);
  // Asks all sizes again and lays the window out.
  bool LayoutChanged(std::int32_t id);
  // Both apply to a group with everything in it. A hidden gadget takes no room.
  bool HideElement(std::int32_t id, bool hide);
  bool Enable(std::int32_t id, bool enabled);
  // Gives the gadget the keyboard focus.
  bool Activate(std::int32_t id);
  // In an edit text, counted in characters.
  bool SetCaret(std::int32_t id, int position);
  // For a tree view whose rows or selection changed.
  bool ScrollToSelection(std::int32_t id);

  // The value of a combo box is the id of its chosen child.
  bool SetString(std::int32_t id, const String& text);
  bool SetBool(std::int32_t id, bool value);
  // Without `range` the gadget keeps the one it has.
  bool SetInt32(std::int32_t id, std::int32_t value, const std::optional<NumberRange>& range = {});
  bool SetFloat(std::int32_t id, double value, const std::optional<NumberRange>& range = {});
  // Until the next value is set or entered, the gadget shows that it stands for differing values.
  bool SetMixed(std::int32_t id);
  // Nullopt when there is no such gadget.
  std::optional<String> GetString(std::int32_t id) const;
  std::optional<bool> GetBool(std::int32_t id) const;
  std::optional<std::int32_t> GetInt32(std::int32_t id) const;
  std::optional<double> GetFloat(std::int32_t id) const;

 private:
  friend class Panel;

  bool Add(std::int32_t id, std::int32_t flags, Size size, const std::shared_ptr<Gadget>& gadget);
  bool SetValue(std::int32_t id, const GeData& value, const std::optional<NumberRange>& range = {});
  template <class Kind = Gadget>
  Kind* Find(std::int32_t id) const;
  // Applies `change` to the gadget. Returns false when there is none of that kind.
  template <class Kind = Gadget, class Change>
  bool With(std::int32_t id, const Change& change);

  std::shared_ptr<Panel> panel_;
  Size last_size_;
};

}  // namespace host
