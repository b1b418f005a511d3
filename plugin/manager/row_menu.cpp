/*
 * Builds the context menu of a row and carries out the picks that change groups. RowMenu numbers
 * the groups in list order, and ApplyGroupMenuItem turns such a number back into an index, so both
 * need the same group list in the same order. The edits themselves are handed to the group
 * functions with the listing's document.
 */
#include "plugin/manager/row_menu.h"

#include "plugin/manager/group_edits.h"

namespace kavel {

host::Menu RowMenu(const ManagerRow& row, const GroupList& groups) {
  if (row.IsGroup()) {
    return {{kMenuRename, "Rename group..."},
            {kMenuSelectMembers, "Select members"},
            {kMenuMoveUp, "Move up"},
            {kMenuMoveDown, "Move down"},
            {kMenuDeleteGroup, "Delete group"}};
  }
  host::Menu menu = {{kMenuRename, "Rename..."}, {}};
  std::int32_t item = kMenuMoveToFirstGroup;
  for (const ManagerGroup& group : groups) {
    menu.push_back({item++, "Move to \"" + group.name + "\""});
  }
  menu.push_back({kMenuRemoveFromGroup, "Remove from group"});
  return menu;
}

Outcome ApplyGroupMenuItem(const Listing& listing, const ManagerRow& row, const GroupList& groups,
                           std::int32_t item) {
  host::BaseDocument& document = listing.document;
  switch (item) {
    case kMenuRemoveFromGroup:
      return MoveToGroup(document, listing.AffectedProjectors(row), "");
    case kMenuDeleteGroup:
      return DeleteGroupInDocument(document, row.name);
    case kMenuMoveUp:
      return MoveGroupInDocument(document, row.name, -1);
    case kMenuMoveDown:
      return MoveGroupInDocument(document, row.name, 1);
    default:
      const std::int32_t group = item - kMenuMoveToFirstGroup;
      // Rename and select also land here and give a negative index: 900100 - 900106 = -6. Item
      // 900108 gives 2, the third group, and a number past the list changes nothing.
      if (group < 0 || group >= std::ssize(groups)) return Outcome::kNothing;
      return MoveToGroup(document, listing.AffectedProjectors(row), groups[group].name);
  }
}

}  // namespace kavel
