// Places the objects of a build under their projector. Runs wherever the scene is evaluated.
#pragma once

#include "plugin/projector/placement/placement.h"

namespace kavel {

// Turns and moves `root` so that the lens, which is its origin, is at its place and the beam meets
// the target, and records the build. `direction` is that in which the body projects.
void PlaceBuiltRoot(const Placement& placement, host::BaseObject& root,
                    const host::Vector& direction);

}  // namespace kavel
