// The gadgets of one open dialog, and the calls into that dialog. A window has one panel, and one
// more for each custom GUI in it.
#pragma once

#include "host/dialogs/dialog.h"
#include "host/dialogs/groups.h"
#include "host/dialogs/repeating_timer.h"

namespace host {

class Window;

class Panel : public std::enable_shared_from_this<Panel> {
 public:
  // Makes the dialog count as open. `holder` is the gadget that embeds it, null for a window's own.
  static std::shared_ptr<Panel> Create(GeDialog& dialog, Window& window, Gadget* holder);
  // Null for a closed dialog.
  static Panel* Of(const GeDialog& dialog) { return dialog.panel_.get(); }

  // These call the dialog, and return false if that fails or the panel is closed.
  bool CreateLayout();
  bool InitValues();
  bool SendMessage(const BaseContainer& message);
  void SendCoreMessage(std::int32_t id);
  bool AskClose();
  // Removes the gadgets, stops the timers, then calls DestroyWindow.
  void Close();

  // Null once closed.
  GeDialog* Dialog() const { return dialog_; }
  Window& GetWindow() const { return window_; }
  Gadget* Holder() const { return root_->Parent(); }
  bool IsEmbedded() const { return Holder() != nullptr; }
  Group& Root() const { return *root_; }
  // Null for 0 and for an id that this panel does not have.
  Gadget* Find(std::int32_t id) const;

  void Add(const GadgetSlot& slot, const std::shared_ptr<Gadget>& gadget);
  void BeginGroup(const GadgetSlot& slot, std::shared_ptr<Group> group);
  // Adds to a group that is already there, until EndGroup.
  void ContinueGroup(Group& group) { open_groups_.push_back(group.shared_from_this()); }
  bool EndGroup();
  void Flush(Group& group);
  // Ends the filling of a flushed group.
  void FinishLayout(Gadget& changed);
  bool SetTimer(int milliseconds);

  Panel(GeDialog& dialog, Window& window) : dialog_(&dialog), window_(window) {}

 private:
  template <class Callback>
  bool Call(const char* name, const Callback& callback);

  GeDialog* dialog_;
  Window& window_;
  std::shared_ptr<Group> root_ = std::make_shared<Group>();
  std::vector<std::shared_ptr<Gadget>> open_groups_;  // innermost last
  RepeatingTimer timer_;
};

}  // namespace host
