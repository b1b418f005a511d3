/*
 * Derives lens, target and beam from the object's world matrix and the AimHold record, and writes
 * positions and rotations back to the object. An anchored lens is a fixed world point; otherwise
 * the lens follows from the origin and body_offset, and LensPoint hides that difference from the
 * distance functions. The functions that move or turn the object also update MoveTracker, which
 * move tracking compares with the next matrix. Changing the object without them would look like a
 * user's drag.
 */
#include "plugin/projector/placement/placement.h"

#include <algorithm>
#include <cassert>
#include <cmath>

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/protection_tag.h"

namespace kavel {

Placement PlacementOf(host::BaseObject& object, ProjectorRecords& records) {
  assert(object.GetDataInstance() != nullptr);
  return {object, *object.GetDataInstance(), records.hold, records.moves, records.built};
}

host::Matrix PureRotation(const host::Matrix& m) {
  const host::Vector z = Normalized(m.v3);
  // v1 is not used, so mirroring along it disappears: with v1 = (-1, 0, 0) and the other axes
  // unchanged, x comes out as (1, 0, 0).
  const host::Vector x = Normalized(Cross(m.v2, z));
  return SquaredLength(x) > 0 ? host::Matrix{{}, x, Cross(z, x), z} : host::Matrix();
}

bool AxesDiffer(const host::Matrix& a, const host::Matrix& b, double squared_tolerance) {
  return SquaredLength(a.v1 - b.v1) > squared_tolerance ||
         SquaredLength(a.v2 - b.v2) > squared_tolerance ||
         SquaredLength(a.v3 - b.v3) > squared_tolerance;
}

bool IsFlattened(const host::Matrix& m) {
  const double longest = std::max({Length(m.v1), Length(m.v2), Length(m.v3)});
  // The determinant is compared with the cube of the longest axis, so uniform scale does not
  // matter: three axes of length 0.001 give 1e-9 against a limit of 1e-18 and pass, while one axis
  // of zero length fails.
  return !(std::abs(Dot(m.v1, Cross(m.v2, m.v3))) > 1e-9 * longest * longest * longest);
}

host::Vector LensPoint(const AimHold& hold, const host::BaseObject& object) {
  // body_offset leads from the lens to the origin in the object's axes, hence the minus sign.
  return hold.lens_anchor ? *hold.lens_anchor : object.GetMg() * -hold.body_offset;
}

host::Vector GetBasePivot(const AimHold& hold, const host::BaseObject& object) {
  // Solves LensPoint's equation for the offset, so that the object's matrix applied to its
  // negative gives the anchor.
  return hold.lens_anchor ? -(Inverse(object.GetMg()) * *hold.lens_anchor) : hold.body_offset;
}

std::optional<double> TargetDistance(const AimHold& hold, const host::BaseObject& object) {
  if (!hold.target) return std::nullopt;
  return Length(*hold.target - LensPoint(hold, object));
}

std::optional<host::Vector> AimedTarget(const AimHold& hold, const host::BaseObject& object) {
  return Get(object.Data(), PROJECTOR_FREE_FROM_TARGET) ? std::nullopt : hold.target;
}

double AimedDistance(const AimHold& hold, const host::BaseObject& object) {
  const std::optional<host::Vector> target = AimedTarget(hold, object);
  return target ? Length(*target - LensPoint(hold, object)) : 0;
}

host::Matrix BeamInWorld(const AimHold& hold, const LastBuild& built,
                         const host::BaseObject& object) {
  host::Matrix frame = WithUnitAxes(object.GetMg() * built.beam_frame);
  // The product's own offset is replaced, since an anchored lens need not lie where the built
  // frame puts it.
  frame.off = LensPoint(hold, object);
  return frame;
}

host::Vector PointAhead(const AimHold& hold, const host::BaseObject& object, double distance) {
  const host::Matrix world = object.GetMg();
  // The axis is normalised, so `distance` stays a world length under a scaled parent.
  return world * -hold.body_offset + Normalized(world.v3) * distance;
}

std::optional<AimAxis> BasePivotAndMidpoint(const AimHold& hold, const host::BaseObject& object) {
  const std::optional<host::Vector> target = AimedTarget(hold, object);
  if (!target) return std::nullopt;
  const host::Vector lens = LensPoint(hold, object);
  if (!(Length(*target - lens) >= kShortestAim)) return std::nullopt;
  return AimAxis{.lens = lens, .midpoint = (lens + *target) * 0.5};
}

void EnsureTarget(const Placement& placement) {
  const double width = Get(placement.data, PROJECTOR_WIDTH);
  const double ratio = Get(placement.data, PROJECTOR_THROW_RATIO);
  // Without a usable width and ratio the target stays unset, and a later call can still create it.
  // A width of 200 and a ratio of 1.5 put it 300 ahead.
  if (placement.hold.target || !(width > kOpticsFloor && ratio > kOpticsFloor)) return;
  placement.hold.target = PointAhead(placement.hold, placement.object, ratio * width);
}

void TakeStand(host::BaseContainer& data) {
  Set(data, PROJECTOR_OFF_STAND, 0);
  Set(data, STAND_LENS, 0);
  Set(data, PROJECTOR_LENS_AHEAD, 0);
}

void MoveOriginTo(const Placement& placement, const host::Vector& position) {
  placement.object.SetAbsPos(position);
  placement.moves.last_world_position = position;
  // last_world_position already makes the next difference zero; the flag covers a remainder above
  // the tolerance.
  placement.moves.ignore_next_move = true;
}

void ApplyObjectRotation(const Placement& placement, const host::Vector& hpb) {
  const LiftedProtection lifted(placement.object, {PROTECTION_ROTATION});
  placement.object.SetRelRot(hpb);
  // Read back from the object rather than computed, so that TrackRotation compares like with like.
  placement.moves.last_world_rotation = PureRotation(placement.object.GetMg());
}

void ApplyWorldRotation(const Placement& placement, const host::Matrix& rotation) {
  const host::Matrix parent = RotationPart(placement.object.GetUpMg());
  // Heading, pitch and bank are relative to the parent, so its rotation is divided out first.
  // PureRotation removes what shear or mirroring is left before the angles are taken.
  ApplyObjectRotation(placement, MatrixToHPB(PureRotation(Inverse(parent) * rotation)));
}

host::Matrix FrameFromDirection(const host::Vector& direction, const host::Vector& up,
                                double bank) {
  if (Length(direction) < 1e-10) return {};
  return BeamFrameToAimMatrix(MakeBeamFrame(ToDreulDir(direction), ToDreulDir(up), bank));
}

}  // namespace kavel
