// While the active view looks through a projector, the render has that projector's resolution. The
// user's own values wait inside the render settings, so they survive saving and loading. Runs on
// the evaluating thread.
#pragma once

#include <cstdint>

#include "host/scene/document.h"
#include "plugin/base/projector_links.h"

namespace kavel {

// What the render settings were last brought in step with. While it stays the same they are left
// alone, so the user can still edit them.
struct SyncedResolution {
  host::BaseLink projector;  // empty for any other camera
  std::int32_t width = -1;   // so that the first sync always runs
  std::int32_t height = -1;
  host::BaseLink settings;
  bool holds_user_values = false;  // an undo of the settings can bring them back or drop them

  friend bool operator==(const SyncedResolution&, const SyncedResolution&) = default;
};

void SyncRenderResolution(SyncedResolution& last, const ProjectorLinkTable& projectors,
                          host::BaseDocument& document);

}  // namespace kavel
