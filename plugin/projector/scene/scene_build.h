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

// Sets the node bits of the generated objects and moves the mapping cameras onto theirs. Does
// nothing while the projector, its children and its cache are unchanged.
void SyncBuiltObjects(host::BaseObject& object, LastBuild& built);
// The execution step after the build: the same, and the shadow gate's clearance.
void SyncBuiltScene(host::BaseObject& object, LastBuild& built, host::BaseDocument& document);

}  // namespace kavel
