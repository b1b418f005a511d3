// The three points that place a projector: the object's origin, which the host moves; the lens,
// where the light leaves; and the target. The body is built at an offset from the origin, so the
// origin can move while the body stays. Any thread that may use the object. Centimetres.
#pragma once

#include <optional>

#include "host/scene/object.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

// Points closer than this count as one.
inline constexpr double kShortestAim = 0.001;
inline constexpr host::Vector kWorldUp = {0, 1, 0};
// Squared differences up to which a place and an axis have not changed.
inline constexpr double kStillPosition = 1e-8;
inline constexpr double kStillAxis = 1e-12;
// The cosine above which two directions count as one.
inline constexpr double kAligned = 0.99999;

// A projector with the records that say where it stands and aims.
struct Placement {
  host::BaseObject& object;
  host::BaseContainer& data;
  AimHold& hold;
  MoveTracker& moves;
  LastBuild& built;
};

// The object must have its container.
Placement PlacementOf(host::BaseObject& object, ProjectorRecords& records);

// The rotation that keeps the z axis of `m` and its y-z plane: `m` without translation, scale,
// shear and mirroring. The identity if `m` has no such plane.
host::Matrix PureRotation(const host::Matrix& m);
bool AxesDiffer(const host::Matrix& a, const host::Matrix& b,
                double squared_tolerance = kStillAxis);
// Whether `m` is scaled to zero in some direction, or so nearly that its inverse would be rounding
// noise. True for NaN.
bool IsFlattened(const host::Matrix& m);

// In the world.
host::Vector LensPoint(const AimHold& hold, const host::BaseObject& object);
// The offset of the origin from the lens in the object's axes, also while the lens is anchored.
host::Vector GetBasePivot(const AimHold& hold, const host::BaseObject& object);
// From the lens; nullopt without a target.
std::optional<double> TargetDistance(const AimHold& hold, const host::BaseObject& object);
// In the world. Nullopt also for a free projector, which keeps its target but does not aim at it.
std::optional<host::Vector> AimedTarget(const AimHold& hold, const host::BaseObject& object);
// From the lens to that target; 0 without one.
double AimedDistance(const AimHold& hold, const host::BaseObject& object);
// The beam frame of the last build in the world, at the lens. Its axes are unit vectors, so that
// the scale of a parent changes neither distances nor illuminance.
host::Matrix BeamInWorld(const AimHold& hold, const LastBuild& built,
                         const host::BaseObject& object);
// The world point `distance` in front of the lens along the object's z axis.
host::Vector PointAhead(const AimHold& hold, const host::BaseObject& object, double distance);

struct AimAxis {
  host::Vector lens;
  host::Vector midpoint;  // half-way to the target
};
// In the world. Nullopt unless the projector aims at a target that is not at its lens.
std::optional<AimAxis> BasePivotAndMidpoint(const AimHold& hold, const host::BaseObject& object);

// Gives a projector without a target one at its nominal distance, if it has a width and a ratio.
void EnsureTarget(const Placement& placement);

// Makes the present place and lens the stand, from which typed figures are judged.
void TakeStand(host::BaseContainer& data);

// Moves the origin to a world position; the next build does not treat that as a user's move.
void MoveOriginTo(const Placement& placement, const host::Vector& position);
// Sets heading, pitch and bank, also past the protection tag; the next build does not treat that as
// a user's rotation.
void ApplyObjectRotation(const Placement& placement, const host::Vector& hpb);
// The same for a rotation given in the world.
void ApplyWorldRotation(const Placement& placement, const host::Matrix& rotation);

// {right, up, forward} along `direction`, rolled by `bank`. The identity without a direction.
host::Matrix FrameFromDirection(const host::Vector& direction, const host::Vector& up, double bank);

}  // namespace kavel
