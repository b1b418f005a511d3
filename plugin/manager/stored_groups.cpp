/*
 * Reads and writes the group list in the container of the document's interaction hook. Reading
 * merges two sources: the stored entries give order and folding, and the projectors' own group
 * names fill in what was never stored. ListedGroups, ReadManagerGroups and UniqueGroupName all go
 * through that merge, while WriteManagerGroups replaces the whole stored list.
 */
#include "plugin/manager/stored_groups.h"

#include "plugin/base/projector_link_hook.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

host::BaseContainer* HookData(const host::BaseDocument* document) {
  host::BaseSceneHook* hook = document ? document->FindSceneHook(kInteractionHook) : nullptr;
  return hook == nullptr ? nullptr : hook->GetDataInstance();
}

GroupList StoredGroups(const host::BaseDocument* document) {
  const host::BaseContainer* data = HookData(document);
  if (data == nullptr) return {};
  const host::BaseContainer list = Get(*data, HOOK_MANAGER_GROUPS);
  GroupList groups;
  // Reading ends at the first missing id, so entries behind a gap would be lost.
  for (std::int32_t index = 0; list.Has(index); ++index) {
    const host::BaseContainer entry = list.GetContainer(index);
    groups.push_back({Get(entry, GROUP_NAME).Utf8(), Get(entry, GROUP_COLLAPSED)});
  }
  return groups;
}

}  // namespace

std::vector<std::string> MemberGroups(const host::BaseDocument* document) {
  std::vector<std::string> names;
  for (const host::BaseObject* projector : CollectSceneProjectors(document)) {
    names.push_back(ProjectorManagerState::Read(projector).group);
  }
  return names;
}

GroupList ReadManagerGroups(const host::BaseDocument* document) {
  return ReconcileGroups(StoredGroups(document), MemberGroups(document));
}

GroupList ListedGroups(const host::BaseDocument* document) {
  return WithoutRepeatedNames(ReadManagerGroups(document));
}

void WriteManagerGroups(host::BaseDocument* document, const GroupList& groups) {
  host::BaseContainer* data = HookData(document);
  if (data == nullptr) return;
  host::BaseContainer list;
  std::int32_t index = 0;
  for (const ManagerGroup& group : groups) {
    if (group.name.empty()) continue;
    host::BaseContainer entry;
    Set(entry, GROUP_NAME, group.name);
    Set(entry, GROUP_COLLAPSED, group.collapsed);
    // The index advances only for groups that are written, which keeps the ids free of gaps: "A",
    // "" and "B" are stored under 0 and 1.
    list.SetData(index++, entry);
  }
  Set(*data, HOOK_MANAGER_GROUPS, list);
  document->SetChanged();
}

std::string UniqueGroupName(const host::BaseDocument* document, const std::string& base) {
  std::vector<std::string> names;
  // The merged list also holds names that only projectors carry, so a new group cannot take one of
  // those by accident.
  for (const ManagerGroup& group : ReadManagerGroups(document)) names.push_back(group.name);
  return UniqueName(names, base);
}

}  // namespace kavel
