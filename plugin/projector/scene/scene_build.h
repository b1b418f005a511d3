// Builds the objects that a projector shows: body, lens, frame, light, cameras. Runs wherever the
// scene is evaluated.
#pragma once

#include "host/plugins/object_data.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// Keeps the old cache while nothing changed. Otherwise follows the user's moves, updates the optics
// and builds anew.
host::VirtualObjects BuildProjectorScene(const Placement& placement, RecordCache& cache,
                                         const host::HierarchyHelp* help);

// The execution step after the build: node bits of the generated objects, the shadow gate's
// clearance, and the mapping cameras.
void SyncBuiltScene(host::BaseObject& object, host::BaseDocument& document);

}  // namespace kavel
