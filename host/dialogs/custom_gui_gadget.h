// The gadget that holds a custom GUI.
#pragma once

#include "host/dialogs/custom_gui.h"
#include "host/dialogs/gadget.h"

namespace host {

class CustomGuiGadget final : public Gadget {
 public:
  explicit CustomGuiGadget(std::unique_ptr<iCustomGui> gui) : gui_(std::move(gui)) {}

  // Lays the GUI out and initialises it. Null, and an empty gadget, if either fails.
  iCustomGui* Build();
  void Show(const TriState& state);
  void Remove() override;
  void SendCoreMessage(std::int32_t id);
  GeData Value() const override;

 private:
  Size ContentSize() override;
  void ArrangeContent() override;

  std::unique_ptr<iCustomGui> gui_;
};

}  // namespace host
