// The ordered list of named groups in the Projector Manager. Plain values; any thread.
//
// Names are compared byte for byte. `member_groups` has one entry per projector: the name of its
// group, or an empty string.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace kavel {

inline constexpr char kDefaultGroupName[] = "Group";

struct ManagerGroup {
  std::string name;
  bool collapsed = false;

  friend bool operator==(const ManagerGroup&, const ManagerGroup&) = default;
};
using GroupList = std::vector<ManagerGroup>;

// The first of "base", "base.1" ... "base.999" that is free, or else `base` itself. An empty base
// stands for kDefaultGroupName.
std::string UniqueName(std::span<const std::string> names, std::string base);

// Drops groups without a name and appends those that only their members know.
GroupList ReconcileGroups(GroupList groups, std::span<const std::string> member_groups);
GroupList PruneEmptyGroups(GroupList groups, std::span<const std::string> member_groups);
// Keeps the first group of each name.
GroupList WithoutRepeatedNames(GroupList groups);

// Ignores a name that is empty or taken.
GroupList AddGroup(GroupList groups, const std::string& name);
// Accepts any new name, even one that is empty or taken.
GroupList RenameGroup(GroupList groups, const std::string& old_name, const std::string& new_name);
GroupList DeleteGroup(GroupList groups, const std::string& name);
GroupList ToggleGroupCollapsed(GroupList groups, const std::string& name);

struct MovedGroups {
  GroupList groups;
  bool changed = false;
};
// Swaps the group with the one `delta` places after it, if there is one.
MovedGroups MoveGroup(const GroupList& groups, const std::string& name, std::int32_t delta);

}  // namespace kavel
