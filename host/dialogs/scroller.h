// The vertical scroll bar of the host's own gadgets.
#pragma once

#include "host/dialogs/gadget.h"

namespace host {

// The bar runs down the right edge of its gadget.
class Scroller {
 public:
  void SetHeights(int view, int content);
  bool IsNeeded() const { return content_ > view_; }
  int Offset() const { return offset_; }
  // Scrolls as little as possible to show the content from `top` to `bottom`.
  void Reveal(int top, int bottom);

  // Handles the wheel and a drag in the bar.
  bool Input(const Gadget& gadget, const InputMessage& input);
  void Paint(const Gadget& gadget, Surface& surface, const Look& look) const;

 private:
  void ScrollTo(int offset);
  int ThumbHeight() const;
  int ThumbTop() const;

  int view_ = 0;
  int content_ = 0;
  int offset_ = 0;
};

}  // namespace host
