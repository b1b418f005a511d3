// Draws the manager's list and records where it can be clicked. Main thread.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "plugin/manager/column_icons.h"
#include "plugin/manager/list_layout.h"
#include "plugin/manager/rename_field.h"
#include "plugin/manager/row_drag.h"

namespace kavel {

struct HoveredCell {
  int row = -1;
  std::int32_t column = 0;  // a ManagerAction

  friend bool operator==(const HoveredCell&, const HoveredCell&) = default;
};

struct ListContent {
  std::vector<ManagerRow> rows;
  HoveredCell hover;
  std::optional<RenameField> rename;
  std::optional<RowDrag> drag;
};

struct ListIcons {
  ColumnIcons enabled;
  ColumnIcons disabled;
};

// What one draw works with.
struct ListCanvas {
  host::GeUserArea& area;
  const Palette& colours;
  DigitUnit unit;
  ColumnLayout columns;
  RowHeights heights;
  int scroll = 0;
  ListIcons& icons;
  std::function<void(const host::Rect& rect, ManagerAction action, int row)> add_hit;
};

// Draws only the visible rows. Of the content it changes only the rename field, which remembers
// where it was drawn.
void PaintList(const ListCanvas& canvas, ListContent& content);

}  // namespace kavel
