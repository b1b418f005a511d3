// The manager's model: the lines of its list, as plain values read from a document. Main thread.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "plugin/manager/actions.h"
#include "plugin/manager/tallies.h"

namespace kavel {

enum class RowKind { kProjector, kGroup };

struct ManagerRow {
  RowKind kind = RowKind::kProjector;
  std::string name;

  // Of a group.
  int member_count = 0;
  bool folded = false;
  GroupSwitches switches;
  GroupSwitches unlocked_switches;  // of the members that a click can switch

  // Of a projector.
  host::BaseLink object;
  std::string details;  // the model and the lens, where the name does not say them
  ProjectorManagerState state;
  host::Vector display_colour = PROJECTOR_BODY_COLOUR.fallback;
  bool last_in_group = false;
  bool selected = false;
  bool is_camera = false;  // the active view looks through it

  bool IsGroup() const { return kind == RowKind::kGroup; }
  bool InGroup() const { return !state.group.empty(); }
  // The group that the row is, or is in; empty for none.
  const std::string& GroupName() const { return IsGroup() ? name : state.group; }
  // Null for a group, and once the projector has left the document.
  host::BaseObject* Projector(const host::BaseDocument& document) const;
  // The state in a toggle column; nullopt if the row has no such switch.
  std::optional<bool> Switch(ManagerAction toggle) const;

  friend bool operator==(const ManagerRow&, const ManagerRow&) = default;
};

struct ManagerModel {
  // Each group followed by its members unless it is folded, then the projectors without a group.
  std::vector<ManagerRow> rows;
  LitCount count;
};
ManagerModel ReadManagerModel(const host::BaseDocument& document);

// Finds the row of the same projector or group after a refresh.
std::optional<int> FindRow(std::span<const ManagerRow> rows, const ManagerRow& earlier);
// Null for an index outside the rows.
const ManagerRow* RowAtIndex(std::span<const ManagerRow> rows, int index);

}  // namespace kavel
