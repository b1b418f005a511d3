// The host's side of a tree view.
#pragma once

#include "host/dialogs/scroller.h"
#include "host/dialogs/tree_view.h"

namespace host {

class TreeGadget final : public Gadget {
 public:
  // Valid until the module changes its rows.
  struct Line {
    TreeRow row = nullptr;
    String name;
    int depth = 0;
    bool selected = false;
    bool has_children = false;
    bool opened = false;
  };

  explicit TreeGadget(TreeViewFunctions& rows) : rows_(rows) {}

  // Asks for all rows that are not folded away, and fits the scroll bar to them.
  std::vector<Line> Lines();
  // In the gadget's coordinates; may be scrolled out of sight.
  Rect LineRect(std::size_t index) const;
  void ScrollTo(std::size_t index);
  void ScrollToSelection();

  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;

 private:
  Size ContentSize() override { return {3 * ControlHeight(), ControlHeight()}; }
  void Collect(TreeRow first, int depth, std::vector<Line>& lines);
  void Press(const Line& line, std::int32_t button, int x);

  TreeViewFunctions& rows_;
  int line_height_ = 1;
  Scroller scroller_;
};

}  // namespace host
