/*
 * Turns digit units and font heights into pixel positions for the list. Columns are packed against
 * the right edge and the name takes what remains, while rows stack up below the header. RowAt
 * walks the same stack to find the row at a given height.
 */
#include "plugin/manager/list_layout.h"

#include <algorithm>

namespace kavel {

ColumnLayout::ColumnLayout(const DigitUnit& unit, int width) : unit_(unit), width_(width) {
  int x = width - unit(10);
  // With one pixel per unit and a width of 500, x starts at 490, BK begins at 468 and CAM at 278.
  for (std::size_t index = std::size(kColumns); index-- > 0;) {
    x -= unit(kColumns[index].width);
    left_[index] = x;
  }
}

host::Rect ColumnLayout::NameCell(const host::Rect& line) const {
  const int x = TreeX() + unit_(12);
  return {x, line.y, std::max(unit_(30), left_.front() - x - unit_(6)), line.height};
}

host::Rect ColumnLayout::Cell(ManagerAction column, const host::Rect& line) const {
  const auto found = std::ranges::find(kColumns, column, &Column::action);
  return {left_.at(found - std::begin(kColumns)), line.y, unit_(found->width - found->gap),
          line.height};
}

RowHeights RowHeights::Measure(host::GeUserArea& area) {
  const DigitUnit unit(area);
  const auto for_font = [&](host::FontId font) {
    area.DrawSetFont(font);
    return std::max(unit(18), area.DrawGetFontHeight() + unit(2));
  };
  // The order matters: the standard font is measured last and so stays selected.
  return {.header = unit(16),
          .group = for_font(host::FONT_BOLD),
          .projector = for_font(host::FONT_STANDARD)};
}

int RowHeights::Of(std::span<const ManagerRow> rows) const {
  int height = 0;
  for (const ManagerRow& row : rows) height += Of(row);
  return height;
}

std::optional<int> RowHeights::RowAt(std::span<const ManagerRow> rows, int y) const {
  if (y < header) return std::nullopt;
  int bottom = header;
  // With a header of 16 and rows of 18, y = 33 is row 0 and y = 34 is row 1.
  for (int index = 0; index < std::ssize(rows); ++index) {
    bottom += Of(rows[index]);
    if (y < bottom) return index;
  }
  return std::nullopt;
}

}  // namespace kavel
