// The columns of the manager's list. This table is all that describes one, besides the edit that
// action_table.cpp has for its action. Plain values.
#pragma once

#include <optional>
#include <string_view>

#include "plugin/manager/actions.h"
#include "plugin/manager/tallies.h"

namespace kavel {

enum class CellSymbol {
  kCamera,
  kPadlock,
  kRingedDot,
  kCheckMark,
  kLamp,
  kSwatch,
  kTarget,
  kWidth,
  kBanking
};

// What a click in a column switches on and off.
struct ColumnSwitch {
  bool ProjectorManagerState::* state;
  const Param<bool>& flag;                    // where the projector keeps it
  bool held_by_lock = false;                  // a locked projector keeps its state
  TriState GroupSwitches::* group = nullptr;  // null if the row of a group lacks this switch
};

struct Column {
  std::string_view title;
  CellSymbol symbol;
  int width;  // in digit units
  ManagerAction action;
  std::optional<ColumnSwitch> toggle = {};
  int gap = 0;  // the part of the width that is left empty on the right
};

// From left to right, after the name.
inline constexpr Column kColumns[] = {
    {"CAM", CellSymbol::kCamera, 30, kToggleCamera},
    {"LK", CellSymbol::kPadlock, 20, kToggleLock,
     ColumnSwitch{&ProjectorManagerState::locked, MANAGER_LOCKED}},
    {"SO", CellSymbol::kRingedDot, 24, kToggleSolo,
     ColumnSwitch{&ProjectorManagerState::solo, MANAGER_SOLO}},
    {"A", CellSymbol::kCheckMark, 22, kToggleActive,
     ColumnSwitch{&ProjectorManagerState::active, MANAGER_ACTIVE, true, &GroupSwitches::active}},
    {"L", CellSymbol::kLamp, 22, kToggleLamp,
     ColumnSwitch{&ProjectorManagerState::lamp, MANAGER_LAMP, true, &GroupSwitches::lamp}},
    {"COL", CellSymbol::kSwatch, 28, kPickColour, {}, 2},
    {"TG", CellSymbol::kTarget, 22, kFocusProjector},
    {"SZ", CellSymbol::kWidth, 22, kDragWidth},
    {"BK", CellSymbol::kBanking, 22, kDragBanking}};

// Null for any action but that of a toggle column.
constexpr const ColumnSwitch* FindSwitch(std::int32_t action) {
  for (const Column& column : kColumns) {
    if (column.action == action && column.toggle) return &*column.toggle;
  }
  return nullptr;
}

}  // namespace kavel
