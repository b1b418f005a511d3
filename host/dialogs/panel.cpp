/*
 * Ties one dialog to its tree of gadgets in a window. Create links dialog and panel to each other,
 * and Close cuts both links before the dialog hears of it. Calls into an open dialog go through
 * Call, which keeps the panel alive meanwhile. While a layout is being built, open_groups_ is a
 * stack whose last group receives new gadgets; when it is empty they go to the root.
 */
#include "host/dialogs/panel.h"

#include <utility>

#include "host/dialogs/window.h"
#include "host/plugins/guard.h"

namespace host {
namespace {

// Searches depth first and turns back at gadgets of another panel, so an embedded dialog may reuse
// the ids of its surroundings.
Gadget* FindIn(Gadget& gadget, const Panel& panel, std::int32_t id) {
  if (gadget.GetPanel() != &panel) return nullptr;
  if (gadget.Id() == id) return &gadget;
  for (const std::shared_ptr<Gadget>& child : gadget.Children()) {
    if (Gadget* found = FindIn(*child, panel, id)) return found;
  }
  return nullptr;
}

}  // namespace

std::shared_ptr<Panel> Panel::Create(GeDialog& dialog, Window& window, Gadget* holder) {
  auto panel = std::make_shared<Panel>(dialog, window);
  panel->root_->Insert(*panel, holder, {0, BFH_SCALEFIT | BFV_SCALEFIT, {}});
  dialog.panel_ = panel;
  return panel;
}

template <class Callback>
bool Panel::Call(const char* name, const Callback& callback) {
  if (dialog_ == nullptr) return false;
  // The callback may close the dialog, which drops the dialog's reference to this panel; this one
  // lasts until the call has returned.
  const std::shared_ptr<Panel> alive = shared_from_this();
  const Window::Busy busy(window_, Holder());
  return CallModule(name, [&] { return callback(*dialog_); });
}

bool Panel::CreateLayout() {
  const bool created =
      Call("a dialog's CreateLayout", [](GeDialog& dialog) { return dialog.CreateLayout(); });
  // Groups that the dialog left open must not catch gadgets added later.
  open_groups_.clear();
  return created;
}

bool Panel::InitValues() {
  return Call("a dialog's InitValues", [](GeDialog& dialog) { return dialog.InitValues(); });
}

bool Panel::SendMessage(const BaseContainer& message) {
  return Call("a dialog's Message or Command", [&message](GeDialog& dialog) {
    BaseContainer result;
    return dialog.Message(message, result);
  });
}

void Panel::SendCoreMessage(std::int32_t id) {
  Call("a dialog's CoreMessage",
       [id](GeDialog& dialog) { return dialog.CoreMessage(id, BaseContainer(id)); });
}

bool Panel::AskClose() {
  return Call("a dialog's AskClose", [](GeDialog& dialog) { return dialog.AskClose(); });
}

void Panel::Close() {
  if (dialog_ == nullptr) return;
  // Cleared first, so that a nested Close or Call during the teardown returns at once.
  GeDialog& dialog = *std::exchange(dialog_, nullptr);
  const std::shared_ptr<Panel> alive = std::exchange(dialog.panel_, nullptr);
  dialog.last_size_ = window_.Client().GetSize();
  timer_.Stop();
  open_groups_.clear();
  root_->Remove();
  // Bypasses Call, which refuses once dialog_ is null.
  CallModule("a dialog's DestroyWindow", [&dialog] { dialog.DestroyWindow(); });
}

Gadget* Panel::Find(std::int32_t id) const {
  return id == 0 ? nullptr : FindIn(*root_, *this, id);
}

void Panel::Add(const GadgetSlot& slot, const std::shared_ptr<Gadget>& gadget) {
  gadget->Insert(*this, open_groups_.empty() ? root_.get() : open_groups_.back().get(), slot);
}

void Panel::BeginGroup(const GadgetSlot& slot, std::shared_ptr<Group> group) {
  // Added before it is pushed, or the group would become its own parent.
  Add(slot, group);
  open_groups_.push_back(std::move(group));
}

bool Panel::EndGroup() {
  if (open_groups_.empty()) return false;
  open_groups_.pop_back();
  return true;
}

void Panel::Flush(Group& group) {
  group.Clear();
  // Replaces the whole stack, so the flushed group is at its front, where FinishLayout looks for
  // it.
  open_groups_ = {group.shared_from_this()};
}

void Panel::FinishLayout(Gadget& changed) {
  if (!open_groups_.empty() && open_groups_.front().get() == &changed) open_groups_.clear();
  window_.InvalidateAreas(changed);
}

bool Panel::SetTimer(int milliseconds) {
  return timer_.Start(milliseconds, [this] {
    // Skips this tick only; the timer keeps running.
    if (window_.IsBusy()) return;
    Call("a dialog's Timer", [](GeDialog& dialog) {
      dialog.Timer();
      return true;
    });
  });
}

}  // namespace host
