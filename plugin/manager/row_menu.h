// The context menu of a row. Main thread.
#pragma once

#include <cstdint>

#include "engine/display/group_list.h"
#include "host/dialogs/popup_menu.h"
#include "plugin/manager/listing.h"

namespace kavel {

enum RowMenuItem : std::int32_t {
  kMenuRename = 900100,
  kMenuSelectMembers,
  kMenuRemoveFromGroup,
  kMenuDeleteGroup,
  kMenuMoveUp,
  kMenuMoveDown,
  kMenuMoveToFirstGroup,  // the other groups follow
};

host::Menu RowMenu(const ManagerRow& row, const GroupList& groups);

// Carries out the items that change groups. Renaming and selecting are left to the caller.
Outcome ApplyGroupMenuItem(const Listing& listing, const ManagerRow& row, const GroupList& groups,
                           std::int32_t item);

}  // namespace kavel
