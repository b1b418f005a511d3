// Carries out the actions that the manager's areas send. Main thread.
#pragma once

#include <cstdint>
#include <optional>

#include "plugin/interface/area_action.h"
#include "plugin/manager/listing.h"
#include "plugin/manager/projector_drag.h"
#include "plugin/manager/row_list.h"

namespace kavel {

// One action and what it works on.
struct ActionCall {
  const AreaAction& action;
  const Listing& listing;
  const ManagerRow* row;  // null if the action names none
  ManagerListArea& list;
  std::optional<ProjectorDrag>& drag;  // lasts from one action to the next
};

// Does nothing for an unknown action, or for one that lacks the row it needs.
Outcome RunManagerAction(const ActionCall& call);
// Shows the row's context menu and carries out the chosen item. Does nothing without a row.
Outcome OpenRowMenu(const ActionCall& call);

// Whether the action is a later step of a gesture that an earlier action began.
bool ContinuesGesture(std::int32_t action);

}  // namespace kavel
