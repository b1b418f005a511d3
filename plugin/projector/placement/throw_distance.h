// Keeps a projector's optics and its distance to the target in step. Centimetres.
#pragma once

#include "engine/display/gadget_data.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

// Solves the optics for the present distance from the lens to the target. Any thread.
void RetargetDistance(const Placement& placement);

// Stores that distance for the solver, unless the projector is free from its target. In distance
// mode the width follows. Any thread.
void SyncSceneDistance(const Placement& placement);

// Moves the lens along its beam, and the origin if that is at the lens. The target stays. Any
// thread that may use the object.
void MoveLensForward(const Placement& placement, double by);

// Moves the target and turns the beam to it, about the point where the light left on the stand: a
// target that comes back finds the body where it was. That point is never ahead of the lens, and is
// at the lens of a free projector. Leaves the turning of the object to the caller.
void AimLensAt(const Placement& placement, const host::Vector& target);

// A distance typed into the calculation block. An aimed projector moves along its axis until the
// lens is that far from the target, on the main thread only; any other just stores the distance.
// Returns whether something changed.
bool ApplyThrowDistanceEdit(const Placement& placement, const CalcBlockData& edited);

}  // namespace kavel
