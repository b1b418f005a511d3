/*
 * Draws the result tree as a table under a fixed header and lets the user resize its columns
 * there. A draw first brings the row tops and the column layout up to date, because the scroll
 * layout and all drawing depend on both. The rows come next, then the header over them, then the
 * scroll bars and the frame. Hit tests and column drags read the layout that the last draw left,
 * so they match what is on screen. During a drag only drag_ changes; the final width is sent as an
 * action.
 */
#include "plugin/search/results_list.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/text.h"

namespace kavel {
namespace {

using host::PixelPoint;
using host::Rect;

constexpr int kBoundaryReach = 4;  // pixels on either side

// These follow the font.
constexpr int kLeftMargin = 11;
constexpr int kRightMargin = 14;
constexpr int kMinColumnWidth = 40;

// What a row is higher than a line of text.
int RowPadding(const TreeRow& row) {
  // With a 14 pixel line, a model row is 31 high, an outermost group 27 and a deeper group 25.
  if (!row.IsGroup()) return 17;
  return row.level == 0 ? 13 : 11;
}

}  // namespace

void ResultsListArea::MeasureRows() {
  // Empty means that RowsChanged was called, since a measured list holds at least its leading 0,
  // even for a tree without rows. The line height is compared as well because every row's height
  // contains it.
  if (!row_tops_.empty() && measured_line_height_ == LineHeight()) return;
  measured_line_height_ = LineHeight();
  // The list gets one entry more than there are rows, so row i reaches from entry i to entry i + 1
  // and the last entry is the total height. With a 14 pixel line, an outermost group followed by
  // one model gives 0, 27, 58.
  row_tops_.assign(1, 0);
  for (const TreeRow& row : State().tree.rows) {
    row_tops_.push_back(row_tops_.back() + measured_line_height_ + RowPadding(row));
  }
}

// The width of a running drag comes first, then a stored one. A stored 0 means automatic: wide
// enough for both the label and the widest value, each with some padding.
int ResultsListArea::ColumnWidth(std::size_t index) {
  if (drag_ && drag_->column == index) return drag_->width;
  const ColumnInfo& info = State().tree.columns[index];
  if (info.width > 0) return info.width;
  const host::FontId font = info.column->IsNumeric() ? host::FONT_BOLD : host::FONT_STANDARD;
  return std::max(TextWidth(UppercaseAscii(info.column->label)) + Scaled(16),
                  TextWidth(info.widest, font) + Scaled(8));
}

ResultsListArea::ColumnLayout ResultsListArea::LayoutResultColumns() {
  const ResultTree& tree = State().tree;
  ColumnLayout layout{.pin = {Scaled(kLeftMargin), Scaled(22)}, .gap = Scaled(10)};
  // The names' width includes the indent of the model rows. It is held within limits, so one very
  // long name cannot push the other columns out of view; DrawModelRow shortens what does not fit.
  const int names = TextWidth(tree.widest_name, host::FONT_BOLD) + tree.model_indent + Scaled(18);
  layout.model = {layout.pin.x + layout.pin.width + layout.gap,
                  std::clamp(names, Scaled(90), Scaled(300))};
  layout.frozen_width = layout.model.x + layout.model.width + layout.gap;
  int x = layout.frozen_width;
  for (std::size_t i = 0; i < tree.columns.size(); ++i) {
    layout.columns.push_back({x, ColumnWidth(i)});
    x += layout.columns.back().width + layout.gap;
  }
  // x has already moved one gap past the last column, so that gap is taken off before the margin
  // is added. With a frozen width of 200, a gap of 10 and columns of 80 and 60, the columns start
  // at 200 and 290, x ends at 360 and the total is 350 plus the margin.
  layout.total_width = x - layout.gap + Scaled(kRightMargin);
  return layout;
}

Rect ResultsListArea::CellRect(std::size_t column, const Rect& strip) const {
  const Span& span = layout_.columns[column];
  return {span.x - ScrollOffset().x, strip.y, span.width, strip.height};
}

Rect ResultsListArea::ScrollingPart(const Rect& strip) const {
  // Intersecting the strip with a copy of itself moved to the right cuts off its left part and
  // keeps its right end. The cut lies in the middle of the gap after the names, where Draw also
  // puts the rule.
  return Intersection(strip, strip.Moved(layout_.frozen_width - layout_.gap / 2, 0));
}

void ResultsListArea::Draw() {
  MeasureRows();
  layout_ = LayoutResultColumns();
  const int header = HeaderStripHeight();
  ScrollLayout scroll = {{layout_.total_width, header + row_tops_.back() + 6}, header, Scaled(5)};
  // The last column must be able to come out from under the vertical scroll bar.
  if (scroll.content.height > GetHeight()) scroll.content.width += scroll.bar_inset;
  SetScrollLayout(scroll);

  // The dialog has no handler for this action, so a left click that yields it does nothing. A
  // right click opens the column menu whatever the action is.
  AddAction({0, 0, UsableWidth(), GetHeight()}, SearchAction::kListBackground, -1);
  DrawVisibleRows();
  if (State().tree.rows.empty()) {
    const int x = Scaled(kLeftMargin);
    Text({x, header + 12}, "Nothing matches this search.", Colours().text_normal);
    Text({x, header + LineHeight() + 16}, "Take a filter off above, or clear the field.",
         Colours().text_dim);
  }
  // Shows that the cells are cut off there.
  if (ScrollOffset().x > 0) RuleAt(layout_.frozen_width - layout_.gap / 2, Bounds());
  // This has to follow the rows, because a partly scrolled row at the top reaches up into the
  // header's strip.
  DrawResultHeader();
  DrawScrollBars(scroll);
  DrawPageFrame(kFrameLeft | kFrameBottom | kRoundBottomLeft);
}

void ResultsListArea::DrawVisibleRows() {
  const std::vector<TreeRow>& rows = State().tree.rows;
  const int scrolled = ScrollOffset().y;
  // Finds the last row that starts at or above the scroll position. With tops 0, 27, 58 and 30
  // pixels scrolled, upper_bound stops at 58, index 2, and drawing starts with row 1. In an empty
  // tree the only entry is 0, so i is 0 and the loop does not run.
  std::size_t i = std::ranges::upper_bound(row_tops_, scrolled) - row_tops_.begin() - 1;
  for (; i < rows.size(); ++i) {
    const Rect place = {0, HeaderStripHeight() + row_tops_[i] - scrolled, UsableWidth(),
                        row_tops_[i + 1] - row_tops_[i]};
    if (place.y >= GetHeight()) break;
    if (rows[i].IsGroup()) {
      DrawGroupRow(rows[i], place);
    } else {
      DrawModelRow(*rows[i].model, place);
    }
  }
}

void ResultsListArea::DrawResultHeader() {
  const Rect strip = {0, 0, GetWidth(), HeaderStripHeight()};
  const auto separator_after = [&](const Rect& cell) {
    RuleAt(cell.Right() + layout_.gap / 2, strip.Inset(0, 2));
  };
  DrawStrip(strip, Colours().panel);

  const Rect scrolling = ScrollingPart({0, 0, UsableWidth(), strip.height});
  SetClippingRegion(scrolling);
  for (std::size_t i = 0; i < layout_.columns.size(); ++i) {
    const SearchColumn& column = *State().tree.columns[i].column;
    const Rect cell = CellRect(i, strip);
    const std::string label = FitTextToWidth(*this, SortLabel(column), cell.width);
    const int x = column.IsNumeric() ? cell.Right() - TextWidth(label) : cell.x;
    Text({x, TextY(strip)}, label, Colours().text_normal);
    separator_after(cell);
    // The clickable part is cut like the drawing. Otherwise a column that has scrolled under the
    // model's header would still claim that place for its own sorting.
    AddAction(Intersection(cell, scrolling), SearchAction::kSort,
              static_cast<std::int32_t>(column.id));
  }
  ClearClippingRegion();

  const Rect model = {layout_.model.x, 0, layout_.model.width, strip.height};
  TextInBox(model, SortLabel(SearchColumnById(ResultColumn::kModel)), Colours().text_normal);
  separator_after(model);
  AddAction(model, SearchAction::kSort, static_cast<std::int32_t>(ResultColumn::kModel));
}

std::string ResultsListArea::SortLabel(const SearchColumn& column) const {
  const TreeControls& controls = State().tree_controls;
  std::string label = UppercaseAscii(column.label);
  if (column.id == controls.sort_column) label += controls.ascending ? " \u2191" : " \u2193";
  return label;
}

void ResultsListArea::DrawGroupRow(const TreeRow& row, const Rect& place) {
  const Palette& colours = Colours();
  const bool outermost = row.level == 0;
  if (outermost) DrawStrip(place, colours.panel);
  const Colour& ink = outermost ? colours.text_normal : colours.text_dim;
  const Colour& weaker = outermost ? colours.text_dim : colours.text_faint;

  // Level 1 starts at 20 and each deeper level 13 further, so level 3 is at 46 before scaling.
  const int x = outermost ? Scaled(kLeftMargin) : Scaled(20) + Scaled(13) * (row.level - 1);
  if (row.collapsed) {
    DrawArrowRight({x, place.Centre().y}, weaker);
  } else {
    DrawArrowDown({x, place.Centre().y}, 5, weaker);
  }
  const int end = Text({x + Scaled(13), TextY(place)}, row.label, ink);
  Text({end + 8, TextY(place)}, std::to_string(row.member_count), weaker);
  // The value is an index into the tree's group_keys, not a key, so it has a meaning only for the
  // tree that was drawn.
  AddAction(BelowHeader(place), SearchAction::kToggleGroup, row.key_index);
}

void ResultsListArea::DrawModelRow(const IndexedModel& model, const Rect& place) {
  const std::int32_t id = model.row->IdProjector;
  const bool selected = id == State().current.projector;
  if (selected) Fill(place, Colours().selection);
  AddAction(BelowHeader(place), SearchAction::kSelectModel, id);

  const Span& pin = layout_.pin;
  DrawPinDot({pin.x + pin.width / 4, place.Centre().y}, State().compared.Contains(id));
  AddAction(BelowHeader({pin.x - 4, place.y, pin.width, place.height}), SearchAction::kTogglePin,
            id);

  const int indent = Scaled(State().tree.model_indent);
  TextInBox({layout_.model.x + indent, place.y, layout_.model.width - indent, place.height},
            model.Name(), selected ? Colours().text_strong : Colours().text_normal,
            selected ? host::FONT_BOLD : host::FONT_STANDARD);
  DrawCells(model, place, selected);
}

void ResultsListArea::DrawCells(const IndexedModel& model, const Rect& place, bool selected) {
  const Palette& colours = Colours();
  const Rect scrolling = ScrollingPart(place);
  SetClippingRegion(scrolling);
  for (std::size_t i = 0; i < layout_.columns.size(); ++i) {
    const Rect cell = CellRect(i, place);
    // Skips the work of fitting text for columns that are scrolled out of sight. Cells that are
    // partly visible pass, and the clipping region cuts them.
    if (Intersection(cell, scrolling).IsEmpty()) continue;
    const SearchColumn& column = *State().tree.columns[i].column;
    const std::string& value = model.Cell(column.id).text;
    const std::string text = value.empty() ? "-" : FitTextToWidth(*this, value, cell.width);
    const Colour& known =
        selected && column.IsNumeric() ? colours.text_strong : colours.text_normal;
    const Colour& ink = value.empty() ? colours.text_faint : known;
    if (column.IsNumeric()) {
      TextRight({cell.Right(), TextY(cell)}, text, ink);
    } else {
      Text({cell.x, TextY(cell)}, text, ink);
    }
  }
  ClearClippingRegion();
}

void ResultsListArea::DrawPinDot(PixelPoint centre, bool compared) {
  const double radius = std::max(Scaled(11), 9) / 2.0;
  DrawSetPen(compared ? kAccentBlue : Colours().panel);
  DrawCircleFill(centre, radius);
  DrawSetPen(compared ? kLightBlue : Colours().text_faint);
  DrawCircleLine(centre, radius);
}

std::optional<std::size_t> ResultsListArea::BoundaryAt(PixelPoint at) const {
  if (at.y < 0 || at.y >= HeaderStripHeight()) return std::nullopt;
  for (std::size_t i = 0; i < layout_.columns.size(); ++i) {
    const int boundary = CellRect(i, {}).Right() + layout_.gap / 2;
    // A boundary that has scrolled under the frozen part cannot be grabbed. One at 285 can be,
    // from 281 to 289.
    if (boundary > layout_.frozen_width && std::abs(at.x - boundary) <= kBoundaryReach) return i;
  }
  return std::nullopt;
}

bool ResultsListArea::InputEvent(const host::BaseContainer& message) {
  const auto input = host::InputMessage::From(message);
  const std::optional<std::size_t> column = BoundaryAt(Global2Local(input.screen));
  if (!column || !input.IsMouse(host::BFM_INPUT_MOUSELEFT)) return SearchArea::InputEvent(message);
  // A double click goes back to the automatic width.
  if (const std::optional<int> width = input.double_click ? 0 : DragColumnWidth(*column)) {
    Send(SearchAction::kSetColumnWidth, static_cast<std::int32_t>(*column), *width);
  }
  return true;
}

std::optional<int> ResultsListArea::DragColumnWidth(std::size_t column) {
  int width = layout_.columns[column].width;
  double wanted = width;
  while (const std::optional<host::MouseDragStep> step = MouseDrag()) {
    wanted -= step->dx;
    width = std::max(Scaled(kMinColumnWidth), static_cast<int>(wanted));
    // ColumnWidth prefers this width to the stored one, so the redraw lays out the whole table
    // with it while the search state stays as it was.
    drag_ = {column, width};
    Redraw();
  }
  // Without this reset the column would keep the dragged width even after a cancelled drag, and
  // later changes to the stored width would not show.
  drag_.reset();
  Redraw();
  return MouseDragEnd() ? std::optional(width) : std::nullopt;
}

bool ResultsListArea::Message(const host::BaseContainer& message, host::BaseContainer& result) {
  const std::optional<PixelPoint> pointer = CursorRequest(*this, message);
  if (pointer && BoundaryAt(*pointer)) return AnswerCursor(result, host::MOUSE_ARROW_H);
  return SearchArea::Message(message, result);
}

}  // namespace kavel
