#include "host/dialogs/tree_gadget.h"

#include "host/dialogs/window.h"
#include "host/plugins/guard.h"

namespace host {
namespace {

constexpr int kFrame = 2;
constexpr int kIndent = 14;  // per level; the fold arrow has the same width

int ArrowLeft(const TreeGadget::Line& line) {
  return kFrame + line.depth * kIndent;
}

}  // namespace

void TreeGadget::Collect(TreeRow first, int depth, std::vector<Line>& lines) {
  for (TreeRow row = first; row != nullptr; row = rows_.GetNext(row)) {
    const TreeRow child = rows_.GetDown(row);
    const bool opened = child != nullptr && rows_.IsOpened(row);
    lines.push_back(
        {row, rows_.GetName(row), depth, rows_.IsSelected(row), child != nullptr, opened});
    if (opened) Collect(child, depth + 1, lines);
  }
}

std::vector<TreeGadget::Line> TreeGadget::Lines() {
  std::vector<Line> lines;
  CallModule("a tree view's rows", [&] {
    line_height_ = std::max(1, rows_.GetLineHeight(GetTheme().font_height));
    Collect(rows_.GetFirst(), 0, lines);
  });
  scroller_.SetHeights(Place().height, static_cast<int>(lines.size()) * line_height_ + 2 * kFrame);
  return lines;
}

Rect TreeGadget::LineRect(std::size_t index) const {
  const int right = scroller_.IsNeeded() ? kScrollBarWidth : kFrame;
  return {kFrame, kFrame + static_cast<int>(index) * line_height_ - scroller_.Offset(),
          Place().width - kFrame - right, line_height_};
}

void TreeGadget::ScrollTo(std::size_t index) {
  const int top = static_cast<int>(index) * line_height_;
  scroller_.Reveal(top, top + line_height_ + 2 * kFrame);
}

void TreeGadget::ScrollToSelection() {
  GetPanel()->GetWindow().UpdateLayout();
  const std::vector<Line> lines = Lines();
  const auto selected = std::ranges::find_if(lines, &Line::selected);
  if (selected != lines.end()) ScrollTo(selected - lines.begin());
}

void TreeGadget::Paint(Surface& surface, const Look& look) {
  const std::vector<Line> lines = Lines();
  PaintBox(surface, Place(), look.field, look.edge);
  scroller_.Paint(*this, surface, look);
  surface.SetClip(Intersection(Visible(), Place().Inset(kFrame, kFrame)));
  const bool has_arrows = std::ranges::any_of(lines, &Line::has_children);
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const Line& line = lines[i];
    const Rect box = LineRect(i).Moved(Place().x, Place().y);
    if (Intersection(box, surface.Clip()).IsEmpty()) continue;
    if (line.selected || i % 2 == 1) {
      surface.FillRounded(box, 2, line.selected ? look.accent : Mix(look.field, look.text, 0.04));
    }
    const Rgb8 ink = line.selected ? look.on_accent : look.text;
    const int arrow = Place().x + ArrowLeft(line);
    if (line.has_children) {
      PaintChevron(surface, {arrow + kIndent / 2, box.Centre().y},
                   line.opened ? Direction::kDown : Direction::kRight, 3, ink);
    }
    const int left = arrow + kTextInset + (has_arrows ? kIndent : 0);
    PaintLabel(surface, line.name, {left, box.y, box.Right() - kTextInset - left, box.height}, ink);
  }
}

bool TreeGadget::Input(const InputMessage& input) {
  const std::vector<Line> lines = Lines();
  if (scroller_.Input(*this, input)) return true;
  if (!input.IsMouse(BFM_INPUT_MOUSELEFT) && !input.IsMouse(BFM_INPUT_MOUSERIGHT)) return false;
  const PixelPoint at = ToLocal(input.screen);
  const std::size_t index = std::max(0, at.y - LineRect(0).y) / line_height_;
  CallModule("a tree view's MouseDown",
             [&] { Press(index < lines.size() ? lines[index] : Line(), input.channel, at.x); });
  return true;
}

void TreeGadget::Press(const Line& line, std::int32_t button, int x) {
  const bool left = button == BFM_INPUT_MOUSELEFT;
  if (left && line.has_children && x >= ArrowLeft(line) && x < ArrowLeft(line) + kIndent) {
    rows_.Open(line.row, !line.opened);
  } else if (!rows_.MouseDown(line.row, button) && left && IsShown()) {
    rows_.Select(line.row);
  }
}

}  // namespace host
