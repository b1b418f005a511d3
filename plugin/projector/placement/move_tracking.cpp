/*
 * Compares the object's world matrix with the position and rotation kept in MoveTracker, and
 * carries target and lens anchor along with the difference. RestoreHoldState fills the hold from
 * the container once and leaves a position that PlaceAtRestoredPosition uses up. TrackMove applies
 * shifts and TrackRotation applies turns; AimAtTarget then works the other way and turns the
 * object towards its points. Rotations written here go through ApplyWorldRotation, which renews
 * the remembered rotation, so the next evaluation does not carry the target along with them.
 */
#include "plugin/projector/placement/move_tracking.h"

#include <utility>

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/aim_data.h"
#include "plugin/projector/placement/hold_modes.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

// Whether the stand moves with the object, because the picture does. A free body that a figure has
// taken off its stand gets a new one where it is put.
bool StandMovesAlong(const Placement& placement) {
  const HoldMode mode = placement.hold.mode;
  if (Get(placement.data, PROJECTOR_FREE_FROM_TARGET)) {
    return Get(placement.data, PROJECTOR_OFF_STAND) == 0;
  }
  // Relies on the order of the HoldMode enumerators, as FollowMove does: those before kTarget
  // leave the choice to target_follows_move.
  return mode == HoldMode::kAxisCentre ||
         (mode < HoldMode::kTarget && placement.moves.target_follows_move);
}

// Returns whether the distance from the lens to the target may have changed.
bool FollowMove(const Placement& placement, const host::Vector& delta) {
  AimHold& hold = placement.hold;
  if (!hold.target) return false;
  if (hold.mode < HoldMode::kTarget) {
    if (placement.moves.target_follows_move) *hold.target += delta;
    // A target that stays behind is now at another distance; one that took the same delta as the
    // origin is not.
    return !placement.moves.target_follows_move;
  }
  if (!hold.lens_anchor) return false;
  if (hold.mode == HoldMode::kTarget) {
    AimLensAt(placement, *hold.target + delta);
    // Read after AimLensAt, so that the direction comes from the points as that call leaves them.
    const host::Vector to_lens = *hold.lens_anchor - *hold.target;
    if (Length(to_lens) > kShortestAim) {
      ApplyWorldRotation(placement, FrameFromDirection(to_lens, kWorldUp, 0));
    }
    return true;
  }
  // Both points take the same delta, so their distance stays and the optics need no new solution.
  if (hold.mode == HoldMode::kAxisCentre) {
    *hold.target += delta;
    *hold.lens_anchor += delta;
  }
  return false;
}

}  // namespace

bool MovedSinceBuild(const LastBuild& built, const host::BaseObject& object) {
  if (!built.world) return false;
  const host::Matrix world = object.GetMg();
  // Squared, like kStillAxis, but a hundred times looser: an axis may differ by 1e-5 before it
  // counts as moved.
  constexpr double kStillBuiltAxis = 1e-10;
  return SquaredLength(world.off - built.world->off) > kStillPosition ||
         AxesDiffer(world, *built.world, kStillBuiltAxis);
}

void RestoreHoldState(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  // The flag is set before anything is read, so a container without a saved anchor is not asked
  // again either.
  if (std::exchange(moves.hold_state_restored, true)) return;
  SetIfChanged(data, PROJECTOR_PLACEMENT_MODE, PlacementMode::kBase);
  moves.last_world_position = object.GetMg().off;

  const std::optional<HoldAnchor> saved = ReadHoldAnchor(data);
  if (!saved) return;
  hold.mode = HoldModeFor(data, saved->mode);
  moves.restored_position = saved->position;
  if (saved->target) hold.target = saved->target;
  if (saved->lens_anchor && !Get(data, PROJECTOR_FREE_FROM_TARGET)) {
    hold.lens_anchor = saved->lens_anchor;
    // At the axis centre the origin is only half the throw from the lens: a nominal distance of
    // 400 gives an offset of 200 there and 400 in the other modes.
    hold.body_offset = {0, 0, NominalDistance(data) / (hold.mode == HoldMode::kAxisCentre ? 2 : 1)};
  }
}

bool PlaceAtRestoredPosition(const Placement& placement) {
  const std::optional<host::Vector> restored =
      std::exchange(placement.moves.restored_position, std::nullopt);
  if (!restored) return false;
  const std::optional<HoldAnchor> saved = ReadHoldAnchor(placement.data);
  // The container is read again because its anchor may have changed since RestoreHoldState; the
  // remembered position only stands in if it has none.
  const host::Vector position = saved ? saved->position : *restored;
  placement.object.SetAbsPos(position);
  // Makes the next TrackMove measure from here, so the jump is not applied to the target.
  placement.moves.last_world_position = position;
  return true;
}

bool TrackMove(const Placement& placement) {
  MoveTracker& moves = placement.moves;
  const host::Vector position = placement.object.GetMg().off;
  if (!moves.last_world_position) {
    moves.last_world_position = position;
    return false;
  }
  const host::Vector delta = position - *moves.last_world_position;
  const bool moved = SquaredLength(delta) > kStillPosition;
  // The exchange clears the flag even if nothing moved, so it cannot linger and swallow a later
  // drag.
  if (std::exchange(moves.ignore_next_move, false) && moved) return false;

  moves.last_world_position = position;
  if (!moved) return false;
  // Comes before the return for free projectors, because they take a new stand too. In kTarget
  // mode the drag moves the target and not the body, so the stand remains.
  if (placement.hold.mode != HoldMode::kTarget && !StandMovesAlong(placement)) {
    TakeStand(placement.data);
  }
  if (Get(placement.data, PROJECTOR_FREE_FROM_TARGET)) return false;
  if (!FollowMove(placement, delta)) return false;
  RetargetDistance(placement);
  return true;
}

void TrackRotation(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  if (Get(data, PROJECTOR_FREE_FROM_TARGET) || !hold.target) {
    // Forgets the rotation, so that turns made without an aim do not swing the target once there
    // is one again.
    moves.last_world_rotation.reset();
    return;
  }
  const host::Matrix world = object.GetMg();
  const host::Matrix rotation = PureRotation(world);
  const host::Matrix before = moves.last_world_rotation.value_or(rotation);
  // Below the tolerance the older rotation is kept, so that very slow turns add up until they
  // count.
  moves.last_world_rotation = before;
  if (!AxesDiffer(rotation, before)) return;
  // The turn that leads from `before` to `rotation`. If z went from world z to world x, a target
  // 100 along z from the origin ends up 100 along x from it.
  const host::Matrix turn = rotation * Inverse(before);
  const auto turned = [&](const host::Vector& point) {
    return world.off + turn * (point - world.off);
  };
  hold.target = turned(*hold.target);
  if (hold.lens_anchor) hold.lens_anchor = turned(*hold.lens_anchor);
  moves.last_world_rotation = rotation;
}

void AimAtTarget(const Placement& placement) {
  const auto& [object, data, hold, moves, built] = placement;
  if (Get(data, PROJECTOR_FREE_FROM_TARGET)) return;
  EnsureTarget(placement);
  SyncSceneDistance(placement);
  // A target that is new follows the very next turn too.
  if (!moves.last_world_rotation) moves.last_world_rotation = PureRotation(object.GetMg());
  if (!hold.target || (hold.mode == HoldMode::kAxisCentre && hold.lens_anchor)) return;

  // While the lens is anchored the origin stands at the target and looks back at the lens.
  const host::Matrix world = object.GetMg();
  const host::Vector line = hold.lens_anchor.value_or(*hold.target) - world.off;
  // kAligned is a deviation of about a quarter of a degree. Smaller ones are left alone, so
  // rounding does not rewrite the rotation in every evaluation. The negated comparisons also
  // return on NaN.
  if (!(Length(line) > kShortestAim) || !(Dot(Normalized(world.v3), Normalized(line)) < kAligned))
    return;

  host::Vector up = kWorldUp;
  if (!hold.lens_anchor) {
    // A local copy: whatever ResolveAimUp changes in it is not stored here.
    AimState state = ReadAimUpState(data);
    up = FromDreulDir(ResolveAimUp(ToDreulDir(line), state));
  }
  ApplyWorldRotation(placement, FrameFromDirection(line, up, 0));
}

}  // namespace kavel
