/*
 * Reacts to a change of the point where the light leaves the body, in two ways that ChooseAxisHold
 * picks between. Before the build, HoldAxisOnBuildChange solves a new pose and moves the object;
 * during the build, HoldAnchorOnBuildChange slides the anchored lens along the old axis. Both
 * compare against the key and beam frame of the last build in `built`, and both give up before
 * moving anything if the lens could not give the requested picture from its new place.
 */
#include "plugin/projector/placement/build_change.h"

#include <utility>

#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/aim_data.h"
#include "plugin/projector/placement/axis_rebuild.h"
#include "plugin/projector/placement/throw_distance.h"

namespace kavel {
namespace {

// In the engine's axes, still in centimetres.
AxisHoldBuildKey ToEngineAxes(const RebuildKey& key) {
  // The direction conversion serves for the position too: it changes the axes but not the unit, so
  // what comes back through FromDreulDir is in centimetres again.
  return {.base_pivot = ToDreulDir(key.position), .proj_dir = ToDreulDir(key.direction)};
}

// Builds the key from the record alone, ahead of the build. A mesh shift or direction that the
// record lacks is passed as nullopt, so its field is not mistaken for a real value.
RebuildKey KeyOfRecord(const ProjectorSettings& record) {
  const auto engine_axes = [](bool present, const Vector3D& v) {
    return present ? std::optional(ToDreulDir(ToHostVector(v))) : std::nullopt;
  };
  const AxisHoldBuildKey key =
      MakeAxisHoldBuildKey(ToDreulDir(ToHostVector(record.BasePivot)),
                           engine_axes(record.HasMeshShift, record.MeshShift),
                           engine_axes(record.HasProjDir, record.ProjDir));
  return {.position = FromDreulDir(key.base_pivot), .direction = FromDreulDir(key.proj_dir)};
}

// The guards that the projector's state decides; the caller adds those of the change.
AxisHoldGuards GuardsOf(const Placement& placement) {
  // An anchor arms the target handle in any mode but kAxisCentre, so also during a width drag,
  // which keeps its anchor.
  const AimHold& hold = placement.hold;
  return {.previous_build = placement.built.key.has_value(),
          .previous_base_placed = placement.built.placed_base_point.has_value(),
          .proj_base_mode = Get(placement.data, PROJECTOR_PLACEMENT_MODE) == PlacementMode::kBase,
          .from_database = !IsCustom(placement.data),
          .target_handle_armed = hold.mode != HoldMode::kAxisCentre && hold.lens_anchor,
          .free_from_target = Get(placement.data, PROJECTOR_FREE_FROM_TARGET)};
}

// Whether the new lens still gives the picture that was asked for when it stands at `lens` on the
// axis. False behind the target.
bool GivesPictureFrom(const Placement& placement, const ProjectorSettings* record,
                      const host::Vector& lens) {
  // With no aimed target there is no distance to check, so any lens point will do.
  const std::optional<host::Vector> target = AimedTarget(placement.hold, placement.object);
  if (!target) return true;
  const host::Vector way = *target - lens;
  // Length alone would lose the side. With the target 500 ahead of the old lens and the new lens
  // at 520, `way` is -20 along the axis and the product is -10000, so the lens is refused.
  return Dot(way, *target - LensPoint(placement.hold, placement.object)) > 0 &&
         LensGivesRequestAt(placement.data, record, Length(way));
}

}  // namespace

void HoldAxisOnBuildChange(const Placement& placement, const ProjectorSettings& record) {
  const auto& [object, data, hold, moves, built] = placement;
  AxisHoldGuards guards = GuardsOf(placement);
  guards.automatic_switch = true;
  guards.base_pivot_valid = true;
  // Both optionals are dereferenced below, so they are tested here whatever the guards lead to.
  if (!record.FromDatabase || !built.key || !built.placed_base_point) return;
  if (ChooseAxisHold(guards) != AxisHoldPath::MoveBody) return;

  const host::Matrix world = object.GetMg();
  const RebuildKey after = KeyOfRecord(record);
  const RebuildPose pose = KeepAxisOnRebuild({.beam = world * built.beam_frame,
                                              .before = *built.key,
                                              .base = *built.placed_base_point,
                                              .after = after,
                                              .target = AimedTarget(hold, object),
                                              .aim_state = ReadAimUpState(data),
                                              .roll = Get(data, PROJECTOR_BANK)});

  // Nothing has been written yet, so a refused lens leaves the object, the hold and the key as
  // they were.
  if (!GivesPictureFrom(placement, &record, pose.lens)) return;

  // Worked out before the anchor changes, because GetBasePivot is given the hold.
  const host::Vector origin = pose.lens + TransformDirection(world, GetBasePivot(hold, object));
  if (hold.lens_anchor) hold.lens_anchor = pose.lens;
  // A shift of up to 0.001 cm counts as rounding and does not move the object.
  if (SquaredLength(origin - world.off) > 1e-6) MoveOriginTo(placement, origin);
  // The base and key now describe the new lens, so the next build compares with it and not with
  // the one that was taken off.
  built.placed_base_point = pose.base;
  built.key = after;
  SyncSceneDistance(placement);
}

void HoldAnchorOnBuildChange(const Placement& placement, const RebuildKey& after,
                             bool base_point_valid) {
  const auto& [object, data, hold, moves, built] = placement;
  // Taken and cleared ahead of every return, so a pending switch counts for one build at most.
  const std::int32_t switched_to = std::exchange(built.pending_lens_id, 0);
  if (!built.key || !hold.lens_anchor) return;

  AxisHoldGuards guards = GuardsOf(placement);
  // The switch counts as automatic only while its lens is still the chosen one: with 7 pending and
  // 9 chosen, it does not. 0 means that none was pending.
  guards.automatic_switch = switched_to != 0 && switched_to == Get(data, PROJECTOR_LENS);
  guards.build_changed = BuildKeyChanged(ToEngineAxes(*built.key), ToEngineAxes(after));
  guards.base_pivot_valid = base_point_valid;
  if (ChooseAxisHold(guards) != AxisHoldPath::SlideLensAnchor) return;

  const std::optional<AnchorSlide> slide = SlideLensAnchorOnBuildChange(
      RotationPart(object.GetMg()), built.beam_frame, *built.key, after, *hold.lens_anchor);
  if (!slide || !GivesPictureFrom(placement, nullptr, slide->anchor)) return;
  hold.lens_anchor = slide->anchor;
  // The published lens point has to follow the anchor, or the two would disagree until something
  // else writes it.
  Set(data, COMPUTED_LENS_POINT, slide->anchor);
  SyncSceneDistance(placement);
  BuildOpticsSummary(object, nullptr, hold.mode == HoldMode::kTarget);
}

// The matrices are multiplied in host axes before the conversion, since `aim` is relative to
// `world`. The anchor is a world point in centimetres, like the result.
std::optional<AnchorSlide> SlideLensAnchorOnBuildChange(const host::Matrix& world,
                                                        const host::Matrix& aim,
                                                        const RebuildKey& before,
                                                        const RebuildKey& after,
                                                        const host::Vector& anchor) {
  const LensAnchorSlide slide =
      ProjectOntoOpticalAxis(HostMatrixToBeamFrame(world * aim), ToEngineAxes(before),
                             ToEngineAxes(after), ToDreulDir(anchor));
  // Without a slide the other fields are not passed on, and the caller leaves its anchor alone.
  if (!slide.slid) return std::nullopt;
  return AnchorSlide{.anchor = FromDreulDir(slide.lens_world),
                     .axis = FromDreulDir(slide.axis_dir),
                     .along = slide.along,
                     .across = slide.across_left_to_body};
}

}  // namespace kavel
