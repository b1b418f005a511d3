// Where a document keeps its table of projectors. Any thread.
#pragma once

#include <cstdint>

#include "host/plugins/scene_hook_data.h"
#include "plugin/base/projector_links.h"

namespace kavel {

inline constexpr std::int32_t kInteractionHook = 1069639;

// The class that is registered as kInteractionHook must derive from this one.
class ProjectorLinkHook : public host::SceneHookData {
 public:
  ProjectorLinkTable& LinkTable() { return link_table_; }

 private:
  ProjectorLinkTable link_table_;
};

// Valid while the document lives. Null without a document or its hook; treat that as empty.
ProjectorLinkTable* GetProjectorLinkTable(const host::BaseDocument* document);

// Enters the projector into its document's table, if there is one. Call at every execution.
void RememberObjectLink(const host::BaseObject& projector);

}  // namespace kavel
