// A projector row on its way into another group. Plain values.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "host/dialogs/rect.h"
#include "plugin/manager/rows.h"

namespace kavel {

struct DropTarget {
  int row = -1;       // -1 below all rows
  std::string group;  // empty: out of every group
};

struct RowDrag {
  // A selected row takes the other selected rows along.
  bool Carries(const ManagerRow& row) const {
    return dragged.selected ? row.selected : row.object == dragged.object;
  }
  // Aims at a row, or below all rows. There is no target if nothing would change its group.
  void UpdateDropTarget(std::span<const ManagerRow> rows, std::optional<int> row);
  // The text that follows the pointer.
  std::string Badge(std::span<const ManagerRow> rows) const;

  ManagerRow dragged;
  std::optional<host::PixelPoint> pointer;  // nullopt until it has left the dead zone
  std::optional<DropTarget> target;
};

}  // namespace kavel
