// Switches between the ways of holding a projector. None of them moves the beam. Main thread.
#pragma once

#include "plugin/projector/placement/placement.h"

namespace kavel {

// The mode in which `mode` holds the projector. The beam of a free one follows the object alone, so
// its lens is never anchored.
HoldMode HoldModeFor(const host::BaseContainer& data, HoldMode mode);

// Moves the origin to where that mode has it and leaves the body in place. The drags release an
// axis hold, except for the width drag. `record` gives the body's depth for HoldMode::kBodyCentre.
void SetAxisHoldMode(const Placement& placement, HoldMode mode,
                     const ProjectorSettings* record = nullptr);

// Brings the origin back to an anchored lens and releases the anchor.
void ReleaseAxisHold(const Placement& placement);

// Documents from before that rule may anchor the lens of a free projector. Frees it where its
// machine stands.
void DropAnchorOfFreeLens(const Placement& placement);

// After a drag in a view: leaves the mode of a width, bank or gauge drag.
void EndDragHold(const Placement& placement);

// After the origin moved from `old_world`: keeps the built objects and the mapping cameras where
// they were until the next build.
void RestoreChildMatrices(host::BaseObject& object, const host::Matrix& old_world);

// The follow-up of the free-from-target switch. Freeing turns the object into the pose of its beam;
// aiming takes target and bank from that pose.
void SetFreeFromTarget(const Placement& placement, bool free);

}  // namespace kavel
