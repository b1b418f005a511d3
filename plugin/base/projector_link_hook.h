// What a document keeps for its projectors: their table, and rays into its scene. Any thread,
// unless noted.
#pragma once

#include <cstdint>

#include "host/plugins/scene_hook_data.h"
#include "plugin/base/projector_links.h"
#include "plugin/base/scene_rays.h"

namespace kavel {

inline constexpr std::int32_t kInteractionHook = 1069639;

// The class that is registered as kInteractionHook must derive from this one.
class ProjectorLinkHook : public host::SceneHookData {
 public:
  ProjectorLinkTable& LinkTable() { return link_table_; }
  SceneRays& Rays() { return rays_; }

 private:
  ProjectorLinkTable link_table_;
  SceneRays rays_;
};

// Valid while the document lives. Null without a document or its hook; treat that as empty.
ProjectorLinkTable* GetProjectorLinkTable(const host::BaseDocument* document);
// The same for rays. Main thread.
SceneRays* GetSceneRays(const host::BaseDocument* document);

// Enters the projector into its document's table, if there is one. Call at every execution.
void RememberObjectLink(const host::BaseObject& projector);

}  // namespace kavel
