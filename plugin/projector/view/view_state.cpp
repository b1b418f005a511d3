/*
 * Joins a projector's placement with references to its cache and its view state, which must both
 * outlive the result.
 */
#include "plugin/projector/view/view_state.h"

namespace kavel {

std::optional<ViewedProjector> ViewedProjectorOf(host::BaseObject* object) {
  ProjectorRecords* records = RecordsOf(object);
  if (records == nullptr) return std::nullopt;
  auto& instance = static_cast<ProjectorViewData&>(*object->GetNodeData());
  return ViewedProjector{PlacementOf(*object, *records), records->cache, instance.View()};
}

}  // namespace kavel
