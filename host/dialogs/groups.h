// Gadgets that lay others out.
#pragma once

#include "host/dialogs/scroller.h"

namespace host {

// A grid. A column is as wide, and a row as high, as its largest minimum; the scaling ones share
// the spare room equally.
class Group : public Gadget {
 public:
  explicit Group(GroupOptions options = {}) : options_(std::move(options)) {}

  void Clear();
  void Paint(Surface& surface, const Look& look) override;
  String Text() const override { return options_.title; }

 protected:
  Size ContentSize() override;
  void ArrangeContent() override { ArrangeGrid(Place()); }
  void ArrangeGrid(const Rect& place);

 private:
  struct Grid;
  Grid MeasureGrid() const;
  BorderSpace Border() const;

  GroupOptions options_;
};

class ScrollGroup final : public Group {
 public:
  void Reveal(const Gadget& inner) override;
  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;

 private:
  Size ContentSize() override;
  void ArrangeContent() override;

  int content_height_ = 0;
  Scroller scroller_;
};

}  // namespace host
