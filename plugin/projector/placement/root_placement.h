// Places the objects of a build under their projector. Runs wherever the scene is evaluated.
#pragma once

#include <optional>

#include "plugin/projector/placement/placement.h"

namespace kavel {

// What a build knows of its body, in the coordinates of its root, whose origin is the lens.
struct BuiltBody {
  host::Vector direction = {0, 0, -1};     // in which it projects
  std::optional<host::Vector> base_point;  // the middle of its underside; catalogue models only
};

// Turns and moves `root` so that the lens is at its place and the beam meets the target, and
// records the build. Returns the body's direction, normalised.
host::Vector PlaceBuiltRoot(const Placement& placement, host::BaseObject& root,
                            const BuiltBody& body);

}  // namespace kavel
