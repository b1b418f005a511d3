// Makes target and lens follow the projector's parent. Runs wherever the scene is evaluated.
#pragma once

#include "plugin/projector/placement/placement.h"

namespace kavel {

// For a copy that the host has just inserted, with the place that the original had below its own
// parent: brings target and lens from there, as one rigid piece.
void BringAimOfOriginal(const Placement& placement);

// In every evaluation: takes target and lens along with a parent that was turned, scaled or
// mirrored, as everything else below it. If the parent was only moved and the origin is at the
// lens, the target stays. Returns true when the lens is at another distance from the target, so
// that it has to be chosen again.
[[nodiscard]] bool TrackParent(const Placement& placement);

}  // namespace kavel
