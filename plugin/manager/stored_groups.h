// The group list of a document. Each projector names its own group; the order of the groups and
// their folding are saved in the interaction hook's container, outside undo. Main thread.
#pragma once

#include <string>
#include <vector>

#include "engine/display/group_list.h"
#include "host/scene/document.h"
#include "plugin/base/param.h"

namespace kavel {

// Holds one container per group, under the ids 0, 1, 2...
inline constexpr Param<host::BaseContainer> HOOK_MANAGER_GROUPS{.id = 9200};
inline constexpr Param<host::String> GROUP_NAME{.id = 1};
inline constexpr Param<bool> GROUP_COLLAPSED{.id = 2};

// The group of every projector, in hierarchy order; an empty string for one without a group.
std::vector<std::string> MemberGroups(const host::BaseDocument* document);

// The stored groups, then those that only their members know. Empty for null.
GroupList ReadManagerGroups(const host::BaseDocument* document);
// The same as the manager shows them: a damaged list may repeat a name.
GroupList ListedGroups(const host::BaseDocument* document);
// Skips groups without a name. Does nothing without a document or its hook.
void WriteManagerGroups(host::BaseDocument* document, const GroupList& groups);

// See UniqueName.
std::string UniqueGroupName(const host::BaseDocument* document, const std::string& base);

}  // namespace kavel
