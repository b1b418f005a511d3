// Where the rows and columns of the manager's list lie. Area pixels. Main thread.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string_view>

#include "plugin/interface/area_text.h"
#include "plugin/manager/rows.h"

namespace kavel {

struct Column {
  std::string_view title;
  ManagerAction action;
  int width;    // in digit units
  int gap = 0;  // the part of the width that is left empty on the right
};

// From left to right, after the name.
inline constexpr std::array<Column, 9> kColumns = {{{"CAM", kToggleCamera, 30},
                                                    {"LK", kToggleLock, 20},
                                                    {"SO", kToggleSolo, 24},
                                                    {"A", kToggleActive, 22},
                                                    {"L", kToggleLamp, 22},
                                                    {"COL", kPickColour, 28, 2},
                                                    {"TG", kFocusProjector, 22},
                                                    {"SZ", kDragWidth, 22},
                                                    {"BK", kDragBanking, 22}}};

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
  std::array<int, kColumns.size()> left_ = {};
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
