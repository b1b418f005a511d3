/*
 * Draws the comparison as a table with a column for each model and a strip for each property. Each
 * draw measures first, which fixes the label width, the column width and the scroll range, and
 * then paints the cells at their scrolled places. Labels are painted over the cells of their row
 * and the header over all rows, so whatever has scrolled beneath them is covered.
 */
#include "plugin/search/compare_area.h"

#include <algorithm>

#include "engine/base/text.h"

namespace kavel {
namespace {

using host::Rect;

// These follow the font.
constexpr int kMargin = 14;
constexpr int kMinLabelWidth = 132;
constexpr int kMinColumnWidth = 168;

}  // namespace

// Must run before CellRect is used, as it sets both widths that CellRect reads. It divides by the
// number of headers, so Draw leaves early when there are none.
ScrollLayout CompareTableArea::LayOutTable() {
  const CompareTable& table = State().comparison;
  ScrollLayout layout = {{0, StripHeight() + Scaled(6)}, StripHeight()};
  label_width_ = Scaled(kMinLabelWidth);
  for (const CompareRow& row : table.rows) {
    layout.content.height += HeightOf(row);
    label_width_ =
        std::max(label_width_, TextWidth(UppercaseAscii(row.label)) + 2 * Scaled(kMargin));
  }
  // The height decides whether there is a scroll bar, and that how wide the columns are. Setting
  // the layout limits the offsets, so the sideways one is put back afterwards.
  const host::PixelPoint offset = ScrollOffset();
  SetScrollLayout(layout);
  const int count = static_cast<int>(table.headers.size());
  // The models share the room beside the labels, down to a minimum. At a scale of 1 with 1000
  // usable and labels of 132, 3 models get 868 / 3 = 289 each. 6 models would get 144, so they are
  // raised to 168 and the table scrolls sideways.
  column_width_ = std::max(Scaled(kMinColumnWidth), (UsableWidth() - label_width_) / count);
  // The strip taken by the scroll bar is added back, so columns that just fit the usable width
  // don't cause sideways scrolling.
  layout.content.width = label_width_ + count * column_width_ + GetWidth() - UsableWidth();
  SetScrollLayout(layout);
  ScrollTo(offset);
  return layout;
}

// Only the sideways offset is applied here. Rows pass a strip already moved by the vertical
// offset, while the header passes one fixed at the top.
Rect CompareTableArea::CellRect(std::size_t column, const Rect& strip) const {
  return {label_width_ + static_cast<int>(column) * column_width_ - ScrollOffset().x, strip.y,
          column_width_, strip.height};
}

void CompareTableArea::Draw() {
  const CompareTable& table = State().comparison;
  if (table.headers.empty()) {
    // Drops the scroll range left by an earlier, filled table.
    SetScrollLayout({});
    Text({Scaled(kMargin), 12}, "Nothing pinned.", Colours().text_normal);
    Text({Scaled(kMargin), LineHeight() + 16},
         "Click the dot at the left of a row in the Results tab.", Colours().text_dim);
    return;
  }
  const ScrollLayout layout = LayOutTable();
  int y = StripHeight() - ScrollOffset().y;
  for (const CompareRow& row : table.rows) {
    DrawCompareRow(row, {0, y, GetWidth(), HeightOf(row)});
    y += HeightOf(row);
  }
  DrawHeaderStrip();
  DrawScrollBars(layout);
  DrawPageFrame(kFrameLeft | kFrameRight | kFrameBottom | kRoundBottomLeft | kRoundBottomRight);
}

void CompareTableArea::DrawCompareRow(const CompareRow& row, const Rect& strip) {
  for (std::size_t i = 0; i < row.cells.size(); ++i) {
    const Rect place = CellRect(i, strip);
    // Skips cells with no part in the visible area below the header.
    if (!BelowHeader(place).IsEmpty()) DrawCompareCell(row, row.cells[i], place);
  }
  // Comes after the cells, because those scrolled sideways run beneath the labels.
  Fill({0, strip.y, label_width_, strip.height}, Colours().stripe);
  RuleAt(label_width_ - 1, strip);
  RuleBelow(strip);
  const int x = Scaled(kMargin);
  Text({x, strip.y + 8}, UppercaseAscii(row.label), Colours().text_dim);
  if (row.is_chart) Text({x, strip.y + LineHeight() + 11}, row.axis_text, Colours().text_faint);
}

void CompareTableArea::DrawCompareCell(const CompareRow& row, const CompareCell& cell,
                                       const Rect& place) {
  RuleAt(place.Right() - 1, place);
  Rect box = place.Inset(Scaled(kMargin), 0);
  if (cell.bar) {
    // The axis belongs to the row, so the bars of different models in it can be compared by eye.
    DrawThrowBar(*this, {box.x, box.y + 10, box.width, 6}, {row.axis.low, row.axis.high},
                 {cell.bar->low, cell.bar->high}, Accents().bar);
    Text({box.x, box.y + 22}, cell.text, Colours().text_dim);
    return;
  }
  if (cell.is_best) {
    // The figure's box ends 10 pixels before the word. With the box at 100 and the word starting
    // at 220, 110 pixels remain.
    box.width = TextRight({box.Right(), TextY(box)}, "BEST", Accents().best) - 10 - box.x;
  }
  DrawFigure(box, cell.text, cell.unit);
}

void CompareTableArea::DrawHeaderStrip() {
  const std::vector<CompareHeader>& headers = State().comparison.headers;
  const Rect strip = {0, 0, GetWidth(), StripHeight()};
  Fill(strip, Colours().panel_deep);
  for (std::size_t i = 0; i < headers.size(); ++i) DrawModelHeader(headers[i], CellRect(i, strip));
  // Covers the headers that have scrolled into the corner above the labels.
  Fill({0, 0, label_width_, strip.height}, Colours().panel_deep);
  Text({Scaled(kMargin), TextY(strip)}, "MODEL", Colours().text_normal);
  RuleAt(label_width_ - 1, strip);
  RuleBelow(strip);
}

void CompareTableArea::DrawModelHeader(const CompareHeader& header, const Rect& place) {
  if (header.is_current) Fill(place, Colours().selection);
  RuleAt(place.Right() - 1, place);

  const Rect remove = {place.Right() - Scaled(28), 0, Scaled(24), place.height};
  DrawCross(remove.Centre(), 4, Colours().text_dim);
  // Clipped to the right of the labels. Otherwise a cross hidden beneath the corner would still
  // take clicks there and unpin its model.
  AddAction(Intersection(remove, Bounds().Moved(label_width_, 0)), SearchAction::kUnpin,
            header.projector);

  const auto up_to_cross = [&](int x) { return Rect{x, 0, remove.x - x, place.height}; };
  const int end = TextInBox(up_to_cross(place.x + Scaled(kMargin)), header.name,
                            Colours().text_strong, host::FONT_BOLD);
  // The brand takes what the name leaves before the cross. This width can be small or even
  // negative, and the brand is then left out.
  const Rect brand = up_to_cross(end + 8);
  if (brand.width >= Scaled(32)) TextInBox(brand, UppercaseAscii(header.brand), Colours().text_dim);
}

}  // namespace kavel
