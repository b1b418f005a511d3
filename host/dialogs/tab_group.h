// Pages of which one is shown, under a row of tabs.
#pragma once

#include "host/dialogs/gadget.h"

namespace host {

// Its value is the id of the shown page. A single page has no tabs.
class TabGroup final : public Gadget {
 public:
  // Each page is a scroll group with its tab's id. A page stays as it is while its tab exists, and
  // the shown one stays shown.
  void SetTabs(Menu tabs);

  void Reveal(const Gadget& inner) override;
  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  GeData Value() const override { return shown_; }
  Menu Choices() const override { return tabs_; }

 private:
  Size ContentSize() override;
  void ArrangeContent() override;
  void ShowPage(std::int32_t id);
  // In the gadget's coordinates.
  std::vector<Rect> TabRects() const;
  int BarHeight() const;

  Menu tabs_;
  std::int32_t shown_ = 0;
};

}  // namespace host
