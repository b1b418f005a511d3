// Where the rows and columns of the manager's list lie. Area pixels. Main thread.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "plugin/interface/area_text.h"
#include "plugin/manager/columns.h"
#include "plugin/manager/rows.h"

namespace kavel {

class ColumnLayout {
 public:
  // `width` is what the scroll bar leaves.
  ColumnLayout(const DigitUnit& unit, int width);

  int Width() const { return width_; }
  int TreeX() const { return unit_(10); }
  // The part of a row or of the header that belongs to the name, and to the column of an action,
  // which must be in kColumns.
  host::Rect NameCell(const host::Rect& line) const;
  host::Rect Cell(ManagerAction column, const host::Rect& line) const;

 private:
  DigitUnit unit_;
  int width_;
  std::array<int, std::size(kColumns)> left_ = {};
};

struct RowHeights {
  // Leaves the standard font selected.
  static RowHeights Measure(host::GeUserArea& area);

  int Of(const ManagerRow& row) const { return row.IsGroup() ? group : projector; }
  int Of(std::span<const ManagerRow> rows) const;
  // `y` counts from the top of the header, unscrolled. Nullopt above and below the rows.
  std::optional<int> RowAt(std::span<const ManagerRow> rows, int y) const;

  int header = 0;
  int group = 0;
  int projector = 0;
};

}  // namespace kavel
