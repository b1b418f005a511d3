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

// Applies a move of the origin as the hold mode asks. Returns true when the optics were solved for
// a new distance, so that the lens has to be chosen again.
[[nodiscard]] bool TrackMove(const Placement& placement);
// Turns target and anchor with the object.
void TrackRotation(const Placement& placement);

// Gives an aimed projector its target and points the object's z axis along the line to it.
void AimAtTarget(const Placement& placement);

}  // namespace kavel
