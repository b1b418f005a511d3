// Makes target and lens anchor follow what the user did to the object since the last build. Runs
// wherever the scene is evaluated.
#pragma once

#include "plugin/projector/placement/placement.h"

namespace kavel {

// False before the first build.
bool MovedSinceBuild(const LastBuild& built, const host::BaseObject& object);

// Once per instance: takes the aim from the container, for an object that came without records.
void RestoreHoldState(const Placement& placement);
// In the execution after that: moves the object to the restored position. Returns false when there
// is none.
bool PlaceAtRestoredPosition(const Placement& placement);

// For a copy that the host has just inserted, with the place that the original had below its own
// parent: brings target and lens from there, as one rigid piece.
void BringAimOfOriginal(const Placement& placement);

// In every evaluation: takes target and lens along with a parent that was turned, scaled or
// mirrored, as everything else below it. If the parent was only moved and the origin is at the
// lens, the target stays. Returns true when the lens is at another distance from the target, so
// that it has to be chosen again.
[[nodiscard]] bool TrackParent(const Placement& placement);
// Applies a move of the origin as the hold mode asks. Returns true when the optics were solved for
// a new distance, so that the lens has to be chosen again.
[[nodiscard]] bool TrackMove(const Placement& placement);
// Turns target and anchor with the object.
void TrackRotation(const Placement& placement);

// Gives an aimed projector its target and points the object's z axis along the line to it.
void AimAtTarget(const Placement& placement);

}  // namespace kavel
