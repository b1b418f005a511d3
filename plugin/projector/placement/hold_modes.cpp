/*
 * Decides where a projector's origin sits: at the lens, the body centre, the target or the middle
 * of the axis. When the origin moves, the body offset or the lens anchor takes up the difference,
 * and `moves` records the new position. SetAxisHoldMode only notes a drag, after releasing the
 * anchor where needed, and sends the other modes through MoveOrigin; EndDragHold later finds the
 * mode to return to. Changes to the hold are followed by StoreAimData, except when a drag begins.
 */
#include "plugin/projector/placement/hold_modes.h"

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/aim_data.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

// In these modes the lens is kept as a world point, because the origin lies elsewhere on the axis.
bool AnchorsLens(HoldMode mode) {
  return mode == HoldMode::kTarget || mode == HoldMode::kAxisCentre;
}

// Relies on the order of the enumerators: the drags lie between kWidthDrag and kGaugeResize, and
// new ones must be added inside that range.
bool IsDrag(HoldMode mode) {
  return mode >= HoldMode::kWidthDrag && mode <= HoldMode::kGaugeResize && !AnchorsLens(mode);
}

double BodyDepth(const host::BaseContainer& data, const ProjectorSettings* record) {
  if (IsCustom(data)) return Get(data, CUSTOM_BODY_DEPTH);
  return record != nullptr ? record->BodySize.z : ProjectorSettings().BodySize.z;
}

// Where `mode` has the origin, in the object's present axes.
host::Vector OriginFor(const Placement& placement, HoldMode mode, const ProjectorSettings* record) {
  const AimHold& hold = placement.hold;
  const host::Matrix to_local = Inverse(placement.object.GetMg());
  if (mode == HoldMode::kBodyCentre) {
    // The offset already applied is taken off, so choosing the mode twice moves nothing. With a
    // depth of 110 the first move is -55 in z and the offset becomes -55; the second is -55 + 55 =
    // 0.
    return host::Vector(0, 0, -BodyDepth(placement.data, record) / 2) - hold.body_offset;
  }
  if (mode == HoldMode::kTarget && hold.target) return to_local * *hold.target;
  if (mode == HoldMode::kAxisCentre) {
    if (const auto axis = BasePivotAndMidpoint(hold, placement.object)) {
      return to_local * axis->midpoint;
    }
  }
  // Zero is the present origin, so a mode without a point of its own leaves the object in place.
  return {};
}

void MoveOrigin(const Placement& placement, HoldMode mode, const ProjectorSettings* record) {
  AimHold& hold = placement.hold;
  // Puts the origin back at the lens and clears the offset, so a change from one anchored mode to
  // the other starts afresh.
  if (AnchorsLens(mode)) ReleaseAxisHold(placement);
  EnsureTarget(placement);

  if (mode == HoldMode::kNone && hold.lens_anchor) {
    ReleaseAxisHold(placement);
  } else {
    // The lens and the move both depend on the present matrix and have to be read before
    // SetAbsPos.
    const host::Vector lens = LensPoint(hold, placement.object);
    const host::Vector move = OriginFor(placement, mode, record);
    const host::Vector origin = placement.object.GetMg() * move;
    placement.object.SetAbsPos(origin);
    placement.moves.last_world_position = origin;
    hold.body_offset += move;
    hold.lens_anchor = AnchorsLens(mode) ? std::optional(lens) : std::nullopt;
  }
  hold.mode = mode;
  StoreAimData(placement);
}

// A drag of the picture leaves an anchored lens, and the origin, where they are.
HoldMode ModeAfterDrag(const Placement& placement) {
  // The mode before the drag is not kept, so it is told from where the origin lies. With the lens
  // at 0, the target at 400 and the origin at 210, the midpoint is 10 away and the target 190,
  // which gives kAxisCentre. Without a target the origin stands in for it, and the result is
  // kTarget.
  const AimHold& hold = placement.hold;
  if (!hold.lens_anchor) return HoldMode::kNone;
  const host::Vector origin = placement.object.GetMg().off;
  const host::Vector target = hold.target.value_or(origin);
  const host::Vector midpoint = (*hold.lens_anchor + target) * 0.5;
  return Length(origin - midpoint) < Length(origin - target) ? HoldMode::kAxisCentre
                                                             : HoldMode::kTarget;
}

void TurnObjectIntoBeam(const Placement& placement, const host::Matrix& beam) {
  // The beam frame of a free projector: along the object's z axis, upright.
  const host::Matrix rest = BeamFrameToHostMatrix(MakeBeamFrame({0, 1, 0}, {0, 0, 1}, 0));
  // Undoing the rest frame first leaves just the turn that carries a free beam onto this one.
  ApplyWorldRotation(placement, beam * Inverse(rest));
}

void CaptureAimFromBeam(const Placement& placement, const host::Matrix& beam) {
  const host::Vector direction =
      SquaredLength(beam.v3) < 1e-12 ? host::Vector(0, 0, 1) : Normalized(-beam.v3);
  const host::Vector lens = LensPoint(placement.hold, placement.object);
  // The old direction has to be read before the target is replaced below.
  const host::Vector before = placement.hold.target.value_or(lens) - lens;
  // Where it was turned by hand, it has another stand.
  const bool was_turned = !(Dot(Normalized(before), direction) > kAligned);
  if (was_turned && Get(placement.data, PROJECTOR_OFF_STAND) != 0) TakeStand(placement.data);
  placement.hold.target = lens + direction * NominalDistance(placement.data);
  SyncSceneDistance(placement);

  // Starts from an empty state, not the stored one, so the bank is measured against an up
  // direction that owes nothing to earlier aiming. Both are stored together, since the bank means
  // little without its up direction.
  AimState state;
  const Vector3D up = ResolveAimUp(ToDreulDir(direction), state);
  StoreAimUpState(placement.data, state);
  Set(placement.data, PROJECTOR_BANK, BankAngleFromFrame(HostMatrixToBeamFrame(beam), up));
}

}  // namespace

HoldMode HoldModeFor(const host::BaseContainer& data, HoldMode mode) {
  return AnchorsLens(mode) && Get(data, PROJECTOR_FREE_FROM_TARGET) ? HoldMode::kNone : mode;
}

void SetAxisHoldMode(const Placement& placement, HoldMode mode, const ProjectorSettings* record) {
  mode = HoldModeFor(placement.data, mode);
  // Needed at the end to put the children back, so it is read before the origin can move.
  const host::Matrix old_world = placement.object.GetMg();
  placement.moves.last_world_rotation.reset();
  if (IsDrag(mode)) {
    // A width drag keeps its anchored lens; other drags start with the origin back at the lens.
    if (mode != HoldMode::kWidthDrag) ReleaseAxisHold(placement);
    placement.hold.mode = mode;
  } else {
    MoveOrigin(placement, mode, record);
  }
  RestoreChildMatrices(placement.object, old_world);
}

// Moves the origin to the anchor, which makes the body offset needless. The mode is left for the
// caller to set.
void ReleaseAxisHold(const Placement& placement) {
  AimHold& hold = placement.hold;
  if (!hold.lens_anchor) return;
  placement.object.SetAbsPos(*hold.lens_anchor);
  placement.moves.last_world_position = hold.lens_anchor;
  hold.lens_anchor.reset();
  hold.body_offset = {};
  placement.moves.last_world_rotation.reset();
}

// Unlike ReleaseAxisHold, this forgets the anchor without moving the object.
void DropAnchorOfFreeLens(const Placement& placement) {
  AimHold& hold = placement.hold;
  if (!hold.lens_anchor || !Get(placement.data, PROJECTOR_FREE_FROM_TARGET)) return;
  hold.lens_anchor.reset();
  hold.mode = HoldMode::kNone;
  StoreAimData(placement);
}

void EndDragHold(const Placement& placement) {
  AimHold& hold = placement.hold;
  // A shift drag keeps its mode here.
  if (IsDrag(hold.mode) && hold.mode != HoldMode::kShiftDrag) {
    hold.mode = ModeAfterDrag(placement);
  }
  placement.object.SetDirty(host::DIRTYFLAGS_DATA);
  StoreAimData(placement);
}

void RestoreChildMatrices(host::BaseObject& object, const host::Matrix& old_world) {
  if (object.GetMg() == old_world) return;
  // The new matrix times the correction is the old one, so a corrected child stays put in the
  // world. If the origin moves from 0 to 10, a child at 3 gets -7, and 10 - 7 is 3 again.
  const host::Matrix correction = Inverse(object.GetMg()) * old_world;
  for (host::BaseObject* built = object.GetCache(); built != nullptr; built = built->GetNext()) {
    built->SetMl(correction * built->GetMl());
  }
  for (host::BaseObject* child = object.GetDown(); child != nullptr; child = child->GetNext()) {
    // Other children are left alone and move along with the object.
    if (IsMappingCamera(*child)) child->SetMl(correction * child->GetMl());
  }
}

// The beam keeps its direction both ways. A freed projector is turned as a whole into the beam,
// which then follows its z axis; a bound one gets a target on the beam instead.
void SetFreeFromTarget(const Placement& placement, bool free) {
  ReleaseAxisHold(placement);
  placement.hold.mode = HoldMode::kNone;
  const host::Matrix beam = RotationPart(placement.object.GetMg() * placement.built.beam_frame);
  if (free) {
    // Without a target the solver would meet the request by moving the screen.
    DropUnmetRequest(placement.data);
    TurnObjectIntoBeam(placement, beam);
  } else {
    CaptureAimFromBeam(placement, beam);
  }
  placement.object.SetDirty(host::DIRTYFLAGS_DATA);
  StoreAimData(placement);
}

}  // namespace kavel
