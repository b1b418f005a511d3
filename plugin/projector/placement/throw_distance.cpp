/*
 * Moves the lens or the target of an aimed projector and brings the stored distance into line with
 * the result. The lens is held either by `lens_anchor` or by the object's origin, and MoveLensBy
 * hides which one; a typed distance leaves the anchored hold and moves the origin itself.
 * Distances are measured again from the hold and the object after a move, so the order of moving
 * and storing matters. MoveLensForward sums its steps in PROJECTOR_LENS_AHEAD, from which
 * AimLensAt finds the pivot to turn about.
 */
#include "plugin/projector/placement/throw_distance.h"

#include <cmath>

#include "engine/optics/input_floors.h"
#include "host/loop/events.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/aim_data.h"
#include "plugin/projector/placement/hold_modes.h"

namespace kavel {
namespace {

void MoveLensBy(const Placement& placement, const host::Vector& way) {
  if (placement.hold.lens_anchor) {
    *placement.hold.lens_anchor += way;
  } else {
    MoveOriginTo(placement, placement.object.GetMg().off + way);
  }
}

bool StoreTypedDistance(host::BaseContainer& data, double wanted) {
  const RangeChange change =
      CheckRangeChange(false, wanted, Get(data, PROJECTOR_DISTANCE), kHostUnitsPerMetre);
  if (change.changed) Set(data, PROJECTOR_DISTANCE, change.value);
  return change.changed;
}

bool MoveLensToDistance(const Placement& placement, double wanted) {
  AimHold& hold = placement.hold;
  // The move below shifts the origin, so the hold changes before the axis is measured from the
  // lens point that it yields.
  if (hold.lens_anchor) SetAxisHoldMode(placement, HoldMode::kNone);
  const host::Vector axis = *hold.target - LensPoint(hold, placement.object);
  const RangeChange change = CheckRangeChange(true, wanted, Length(axis), kHostUnitsPerMetre);
  if (!change.changed) return false;

  // `relative` is a fraction of the axis towards the target: 0.25 of an axis of 400 moves the
  // origin by 100 and leaves 300.
  MoveOriginTo(placement, placement.object.GetMg().off + axis * change.relative);
  RetargetDistance(placement);
  TakeStand(placement.data);
  StoreAimData(placement);
  return true;
}

}  // namespace

void RetargetDistance(const Placement& placement) {
  // A missing target reads as 0, like a lens that sits on its target. For both, the last stored
  // distance is kept.
  const double distance = TargetDistance(placement.hold, placement.object).value_or(0);
  if (distance >= kShortestAim) StoreTargetDistance(placement.data, distance);
}

void SyncSceneDistance(const Placement& placement) {
  const double distance = AimedDistance(placement.hold, placement.object);
  // The negated comparison also returns for NaN, which `<=` would let through.
  if (!(distance > kShortestAim)) return;
  Set(placement.data, COMPUTED_SCENE_DISTANCE, distance);
  // In the other modes the solver derives the throw ratio from it. Here it would show the new
  // distance beside the width of the old one.
  if (CalcModeIndexOf(placement.data) == kModeDistance &&
      std::abs(distance - Get(placement.data, PROJECTOR_DISTANCE)) > kParamTolerance) {
    StoreTargetDistance(placement.data, distance);
  }
}

void MoveLensForward(const Placement& placement, double by) {
  if (by == 0) return;
  const auto& [object, data, hold, moves, built] = placement;
  const host::Vector lens = LensPoint(hold, object);
  const std::optional<host::Vector> target = AimedTarget(hold, object);
  MoveLensBy(placement, Normalized(target ? *target - lens : object.GetMg().v3) * by);
  // `by` is signed, so a step of 30 and a later one of -30 cancel out here.
  Set(data, PROJECTOR_LENS_AHEAD, Get(data, PROJECTOR_LENS_AHEAD) + by);
  SyncSceneDistance(placement);
  StoreAimData(placement);
}

void AimLensAt(const Placement& placement, const host::Vector& target) {
  const auto& [object, data, hold, moves, built] = placement;
  const host::Vector lens = LensPoint(hold, object);
  const host::Vector before = AimedTarget(hold, object).value_or(lens) - lens;
  // Replaced only after `before` was measured, because AimedTarget reads the hold.
  hold.target = target;
  if (!(Length(before) > kShortestAim)) return;
  // A lens whose light leaves further back is turned about from now on, also once another is
  // mounted: with a pivot for each lens, the machine would walk while the target goes to and fro.
  const double ahead = std::fmax(Get(data, PROJECTOR_LENS_AHEAD), 0);
  SetIfChanged(data, PROJECTOR_LENS_AHEAD, ahead);
  if (ahead == 0) return;
  const host::Vector pivot = lens - Normalized(before) * ahead;
  // The light must not leave behind the target.
  if (!(Length(target - pivot) > ahead + kShortestAim)) return;
  // With the lens at z = 0, `ahead` 20 and the old beam along z, the pivot is at z = -20. A target
  // at x = 100, z = -20 then puts the lens at x = 20, z = -20, still 20 from the pivot.
  MoveLensBy(placement, pivot + Normalized(target - pivot) * ahead - lens);
}

bool ApplyThrowDistanceEdit(const Placement& placement, const CalcBlockData& edited) {
  const CalcBlockData* stored = Get(placement.data, PROJECTOR_CALC_BLOCK);
  // NaN passes this test, since comparisons with it are false, and is refused by the next one.
  if (stored != nullptr && std::abs(stored->l_cm - edited.l_cm) <= kParamTolerance) return false;
  if (!std::isfinite(edited.l_cm)) return false;

  if (!AimedTarget(placement.hold, placement.object)) {
    return StoreTypedDistance(placement.data, edited.l_cm);
  }
  return host::GeIsMainThread() && MoveLensToDistance(placement, edited.l_cm);
}

}  // namespace kavel
