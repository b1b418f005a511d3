/*
 * Scans the rows for those that the dragged one carries, to decide whether a drop would change
 * anything and what the label says.
 */
#include "plugin/manager/row_drag.h"

#include <algorithm>

namespace kavel {

void RowDrag::UpdateDropTarget(std::span<const ManagerRow> rows, std::optional<int> row) {
  const DropTarget aim = row ? DropTarget{*row, rows[*row].GroupName()} : DropTarget{};
  // One row is enough: if a carried pair comes from groups A and B, group A is still a target
  // because of the second.
  const bool regroups = std::ranges::any_of(rows, [&](const ManagerRow& other) {
    return Carries(other) && other.state.group != aim.group;
  });
  target = regroups ? std::optional(aim) : std::nullopt;
}

std::string RowDrag::Badge(std::span<const ManagerRow> rows) const {
  const auto count = std::ranges::count_if(rows, [&](const auto& row) { return Carries(row); });
  return count >= 2 ? std::to_string(count) + " projectors" : dragged.name;
}

}  // namespace kavel
