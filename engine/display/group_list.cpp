/*
 * Edits an ordered list of groups that are identified by name alone. The list goes in by value and
 * comes back changed, so a caller must keep the result. Nothing forces names to be unique:
 * renaming, deleting and toggling act on each group of that name, whereas MoveGroup takes the
 * first.
 */
#include "engine/display/group_list.h"

#include <algorithm>
#include <string_view>
#include <unordered_set>
#include <utility>

namespace kavel {
namespace {

constexpr int kLastNameSuffix = 999;

using NameSet = std::unordered_set<std::string_view>;

}  // namespace

std::string UniqueName(std::span<const std::string> names, std::string base) {
  if (base.empty()) base = kDefaultGroupName;
  // The set holds views into `names` and copies no text.
  const NameSet taken(names.begin(), names.end());
  if (!taken.contains(base)) return base;
  for (int suffix = 1; suffix <= kLastNameSuffix; ++suffix) {
    std::string candidate = base + "." + std::to_string(suffix);
    if (!taken.contains(candidate)) return candidate;
  }
  return base;
}

// New groups follow in the order of their first member: a list of A with the members B, "", A, B
// becomes A, B.
GroupList ReconcileGroups(GroupList groups, std::span<const std::string> member_groups) {
  groups = DeleteGroup(std::move(groups), "");
  // Owns its strings, since push_back can move the groups and leave views of their names dangling.
  std::unordered_set<std::string> listed;
  for (const ManagerGroup& group : groups) listed.insert(group.name);
  for (const std::string& name : member_groups) {
    if (!name.empty() && listed.insert(name).second) groups.push_back({name});
  }
  return groups;
}

GroupList PruneEmptyGroups(GroupList groups, std::span<const std::string> member_groups) {
  const NameSet used(member_groups.begin(), member_groups.end());
  std::erase_if(groups, [&](const ManagerGroup& group) { return !used.contains(group.name); });
  return groups;
}

GroupList WithoutRepeatedNames(GroupList groups) {
  // Owned copies again, because erasing shifts later groups into the places of earlier ones.
  std::unordered_set<std::string> seen;
  std::erase_if(groups, [&](const ManagerGroup& group) { return !seen.insert(group.name).second; });
  return groups;
}

GroupList AddGroup(GroupList groups, const std::string& name) {
  if (!name.empty() && std::ranges::find(groups, name, &ManagerGroup::name) == groups.end()) {
    groups.push_back({name});
  }
  return groups;
}

GroupList RenameGroup(GroupList groups, const std::string& old_name, const std::string& new_name) {
  for (ManagerGroup& group : groups) {
    if (group.name == old_name) group.name = new_name;
  }
  return groups;
}

GroupList DeleteGroup(GroupList groups, const std::string& name) {
  std::erase_if(groups, [&](const ManagerGroup& group) { return group.name == name; });
  return groups;
}

GroupList ToggleGroupCollapsed(GroupList groups, const std::string& name) {
  for (ManagerGroup& group : groups) {
    if (group.name == name) group.collapsed = !group.collapsed;
  }
  return groups;
}

MovedGroups MoveGroup(const GroupList& groups, const std::string& name, std::int32_t delta) {
  const std::int64_t from = std::ranges::find(groups, name, &ManagerGroup::name) - groups.begin();
  // In 64 bits, so that no `delta` can overflow the sum.
  const std::int64_t to = from + delta;
  // An unknown name gives `from` equal to the size, which a negative `delta` could still turn into
  // a valid `to`.
  if (from == std::ssize(groups) || to < 0 || to >= std::ssize(groups)) return {groups};
  // Swapping two equal groups, or a `delta` of 0, does not count as a change.
  MovedGroups moved = {groups, groups[from] != groups[to]};
  std::swap(moved.groups[from], moved.groups[to]);
  return moved;
}

}  // namespace kavel
