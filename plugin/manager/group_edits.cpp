/*
 * Changes which group projectors belong to and keeps the document's list of groups in step.
 * Membership is a name stored on each projector and written through AssignGroup, while the list is
 * read with ListedGroups, altered as a copy and written back whole. Edits that start from rows
 * work on the Listing; deleting and renaming search the scene through MembersOf. The Outcome tells
 * the caller how much to refresh.
 */
#include "plugin/manager/group_edits.h"

#include "host/system/prompts.h"
#include "plugin/manager/stored_groups.h"

namespace kavel {
namespace {

void AssignGroup(host::BaseDocument& document, const Projectors& projectors,
                 const std::string& name) {
  EditEach(document, projectors,
           [&](host::BaseObject* projector) { SetProjectorGroup(projector, name); });
}

// Unlike the rows, this includes the members of a folded group.
Projectors MembersOf(const host::BaseDocument& document, const std::string& name) {
  // Reads the name from the projectors in the scene instead of from the rows, so that deleting or
  // renaming a group leaves no member behind with the old name.
  Projectors members = CollectSceneProjectors(&document);
  std::erase_if(members, [&](const host::BaseObject* projector) {
    return ProjectorManagerState::Read(projector).group != name;
  });
  return members;
}

void PruneGroupsInDocument(host::BaseDocument& document) {
  // Has to run after the members were reassigned, because it compares the list with the groups
  // that projectors name now.
  const GroupList groups = ListedGroups(&document);
  const GroupList pruned = PruneEmptyGroups(groups, MemberGroups(&document));
  if (pruned != groups) WriteManagerGroups(&document, pruned);
}

}  // namespace

Outcome GroupSelection(const Listing& listing) {
  if (listing.SelectedRowProjectors().empty()) return Outcome::kNothing;
  host::String name = kDefaultGroupName;
  if (!host::RenameDialog(name) || name.IsEmpty()) return Outcome::kNothing;
  const GroupList groups = ListedGroups(&listing.document);
  const GroupList extended = AddGroup(groups, name.Utf8());
  if (extended != groups) WriteManagerGroups(&listing.document, extended);
  // The rows are resolved again here, so a projector that left the document while the dialog was
  // open is skipped.
  AssignGroup(listing.document, listing.SelectedRowProjectors(), name.Utf8());
  return Outcome::kSceneChanged;
}

Outcome UngroupSelection(const Listing& listing) {
  return MoveToGroup(listing.document, listing.SelectedRowProjectors(), "");
}

Outcome MoveToGroup(host::BaseDocument& document, const Projectors& projectors,
                    const std::string& name) {
  if (projectors.empty()) return Outcome::kNothing;
  AssignGroup(document, projectors, name);
  PruneGroupsInDocument(document);
  return Outcome::kSceneChanged;
}

Outcome DropRows(const Listing& listing, const ManagerRow& row, const ManagerRow* target) {
  if (row.IsGroup()) return Outcome::kNothing;
  // A dragged row that is selected takes the whole selection along.
  return MoveToGroup(listing.document, listing.AffectedProjectors(row),
                     target == nullptr ? "" : target->GroupName());
}

Outcome ToggleGroupFolded(host::BaseDocument& document, const std::string& name) {
  WriteManagerGroups(&document, ToggleGroupCollapsed(ListedGroups(&document), name));
  return Outcome::kListChanged;
}

Outcome MoveGroupInDocument(host::BaseDocument& document, const std::string& name, int delta) {
  const MovedGroups moved = MoveGroup(ListedGroups(&document), name, delta);
  if (!moved.changed) return Outcome::kNothing;
  WriteManagerGroups(&document, moved.groups);
  return Outcome::kListChanged;
}

Outcome DeleteGroupInDocument(host::BaseDocument& document, const std::string& name) {
  AssignGroup(document, MembersOf(document, name), "");
  WriteManagerGroups(&document, DeleteGroup(ListedGroups(&document), name));
  return Outcome::kSceneChanged;
}

Outcome RenameGroupInDocument(host::BaseDocument& document, const std::string& old_name,
                              const std::string& new_name) {
  // With groups A, B and C, renaming A to B yields B, B, C; the repeat is dropped and the members
  // of A join those of B.
  const GroupList renamed = RenameGroup(ListedGroups(&document), old_name, new_name);
  WriteManagerGroups(&document, WithoutRepeatedNames(renamed));
  AssignGroup(document, MembersOf(document, old_name), new_name);
  return Outcome::kSceneChanged;
}

}  // namespace kavel
