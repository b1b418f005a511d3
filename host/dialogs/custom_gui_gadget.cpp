/*
 * Embeds a custom GUI as one gadget: Build gives it a panel of its own in the outer window, and
 * layout, core messages and values pass through to it.
 */
#include "host/dialogs/custom_gui_gadget.h"

#include "host/dialogs/panel.h"
#include "host/plugins/guard.h"

namespace host {

// The gadget must already be in a panel, whose window the new panel shares.
iCustomGui* CustomGuiGadget::Build() {
  const std::shared_ptr<Panel> panel = Panel::Create(*gui_, GetPanel()->GetWindow(), this);
  if (panel->CreateLayout() && panel->InitValues()) return gui_.get();
  panel->Close();
  return nullptr;
}

void CustomGuiGadget::Show(const TriState& state) {
  if (gui_->IsOpen()) CallModule("iCustomGui::SetData", [&] { gui_->SetData(state); });
}

void CustomGuiGadget::Remove() {
  // Closed first, because the GUI's panel was created with this gadget as its holder.
  gui_->Close();
  Gadget::Remove();
}

void CustomGuiGadget::SendCoreMessage(std::int32_t id) {
  if (Panel* panel = Panel::Of(*gui_)) panel->SendCoreMessage(id);
}

GeData CustomGuiGadget::Value() const {
  return CallModule("a custom GUI's GetData", [this] { return gui_->GetData().value; });
}

Size CustomGuiGadget::ContentSize() {
  if (!gui_->IsOpen()) return {};
  const Size wanted = CallModule("a custom GUI's size", [this] {
    return Size{gui_->CustomGuiWidth(), gui_->CustomGuiHeight()};
  });
  // The GUI can ask for more than its layout's minimum but cannot go below it.
  return Max(wanted, Panel::Of(*gui_)->Root().MinSize());
}

void CustomGuiGadget::ArrangeContent() {
  if (Panel* panel = Panel::Of(*gui_)) panel->Root().Arrange(Place(), Visible());
}

}  // namespace host
