/*
 * Keeps a stack of machines within what the lens shift can serve, and keeps the custom frame in
 * step with the body inside it. The reach checks go through ReadTightRig, which only reads the
 * container, so they also work on trial copies; EnforceStackReach decides with them whether a
 * change stands. ApplyStackOriginChange runs during evaluation and compares the middle of the
 * present rig with STACK_APPLIED_ORIGIN, the offset that the object's position already contains.
 * RefitCustomFrame does the same with CUSTOM_BODY_SIZE, the body that the frame was last fitted
 * to.
 */
#include "plugin/projector/rules/stacking.h"

#include <cmath>
#include <string>

#include "engine/base/number_text.h"
#include "engine/placement/box_size.h"
#include "engine/placement/choice_ids.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/base/main_jobs.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/aim_data.h"

namespace kavel {
namespace {

constexpr double kSmallestFrameSide = 1;

Vector3D ReadFrameSize(const host::BaseContainer& data) {
  return {Get(data, CUSTOM_FRAME_WIDTH), Get(data, CUSTOM_FRAME_HEIGHT),
          Get(data, CUSTOM_FRAME_DEPTH)};
}

void StoreFrameSize(host::BaseContainer& data, const Vector3D& size) {
  Set(data, CUSTOM_FRAME_WIDTH, size.x);
  Set(data, CUSTOM_FRAME_HEIGHT, size.y);
  Set(data, CUSTOM_FRAME_DEPTH, size.z);
}

// The rig with its gap closed, which needs the least lens shift.
struct TightRig {
  StackGrid grid;
  ShiftRegion region;
  double width = 0;
  RigPlacement placement;
};

TightRig ReadTightRig(const host::BaseContainer& data, const ProjectorSettings* record) {
  RigSettings rig = ReadRigSettings(data, record);
  // Changes only this local copy of the settings; the gap that the user stored stays as it is.
  rig.horizontal_pitch = rig.machine_width;
  const host::Vector origin = StackLegacyAppliedOrigin(data, rig);
  return {.grid = rig.Grid(),
          .region = SlidePolygonForObject(data, record),
          .width = FlooredWidth(data),
          .placement = {.shift = StoredShift(data), .origin = {origin.x, origin.y}}};
}

// The illuminance gives a larger rig a wider picture, which more machines reach.
host::BaseContainer WithSolvedWidth(const host::BaseContainer& data,
                                    const ProjectorSettings* record) {
  // A copy, so that trying out a width leaves the object's own data alone.
  host::BaseContainer solved = data;
  if (CalcModeIndexOf(data) != kModeLux) return solved;
  const double width = SolvedWidth(data, record);
  // Shifts count in image widths: 100 cm are 0.5 at a width of 200 but 0.25 at 400. So the shift
  // has to be adapted along with the width.
  ScaleRigShift(solved, width);
  Set(solved, PROJECTOR_WIDTH, width);
  return solved;
}

// Returns the title of the refusal.
std::string TakeBackStackChange(host::BaseContainer& data, std::int32_t changed_id,
                                const ProjectorSettings* record) {
  if (changed_id == STACK_ENABLED.id) {
    Set(data, STACK_ENABLED, false);
    return "This projector cannot be stacked as asked";
  }
  // An id that is neither the switch nor the columns is treated as the rows.
  const bool columns = changed_id == STACK_COLUMNS.id;
  const Param<std::int32_t>& count = columns ? STACK_COLUMNS : STACK_ROWS;
  const StackCount kind = columns ? StackCount::kUnitsCross : StackCount::kUnits;
  // Evaluated anew in each round of the loop below, because the solved width depends on the count
  // that the round before has lowered. The result is at most the stored count, so the loop ends as
  // soon as a round changes nothing.
  const auto fitting = [&] {
    return RefusedStackCount(WithSolvedWidth(data, record), record, kind);
  };
  // With fewer machines the picture may be narrower again.
  while (SetIfChanged(data, count, fitting())) {
  }
  return "Cannot add a projector to the stack";
}

}  // namespace

void FitCustomFrameToBody(host::BaseContainer& data, const ProjectorSettings* record) {
  const Vector3D body =
      LoadedRecord(record) != nullptr ? record->BodySize : ToVector3D(CustomBodySize(data));
  StoreFrameSize(data, ScaleTriple(body, kFrameToBody));
  SyncCustomBodySize(data);
}

void GrowCustomFrameToModel(host::BaseContainer& data, const ProjectorSettings* record) {
  // Without a loaded record there is no new body to compare with, and the frame stays.
  if (EffectiveFrameChoice(data) != kCustomFrameChoice || LoadedRecord(record) == nullptr) return;
  // Each side is judged by itself: around a body 50 wide and 20 high, a frame of 40 by 30 becomes
  // 60 by 30.
  const auto grown = [](double side, double body) {
    return side < body ? body * kFrameToBody : side;
  };
  const Vector3D frame = ReadFrameSize(data);
  const Vector3D& body = record->BodySize;
  StoreFrameSize(data, {grown(frame.x, body.x), grown(frame.y, body.y), grown(frame.z, body.z)});
}

bool RefitCustomFrame(host::BaseContainer& data) {
  if (!IsCustom(data) || EffectiveFrameChoice(data) != kCustomFrameChoice) return false;
  const host::Vector body = CustomBodySize(data);
  const host::Vector fitted = Get(data, CUSTOM_BODY_SIZE);
  // Without a positive size in all three directions there is nothing to scale from. The present
  // body then becomes the reference, and the frame is left as it is.
  if (!(fitted.x > 0 && fitted.y > 0 && fitted.z > 0)) {
    SyncCustomBodySize(data);
    return false;
  }
  // Negated so that a length that is not a number counts as no change.
  if (!(Length(body - fitted) >= kParamTolerance)) return false;
  StoreFrameSize(data, GrowBoxToMinimum(ToVector3D(fitted), ToVector3D(body), ReadFrameSize(data),
                                        kSmallestFrameSide));
  // Makes the present body the new reference; otherwise the next call would apply the same growth
  // again.
  SyncCustomBodySize(data);
  return true;
}

host::Vector StackLegacyAppliedOrigin(const host::BaseContainer& data, const RigSettings& rig) {
  // A stored origin takes precedence over the legacy anchor. With neither, the position stands for
  // the zero point of the rig.
  if (Has(data, STACK_APPLIED_ORIGIN)) return Get(data, STACK_APPLIED_ORIGIN);
  if (!Has(data, STACK_LEGACY_ANCHOR)) return {};
  const auto stored = static_cast<StackAnchor>(Get(data, STACK_LEGACY_ANCHOR));
  // A stored number other than top or middle is read as the bottom, so an unknown one does not get
  // into the offset.
  const Point2 offset = StackAnchorOffset(
      rig.Grid(), stored == kAnchorTop || stored == kAnchorMiddle ? stored : kAnchorBottom);
  return {offset.x, offset.y, 0};
}

bool RigHoldsThePicture(const host::BaseContainer& data, const ProjectorSettings* record) {
  const TightRig rig = ReadTightRig(data, record);
  return StackFitsRegion(rig.grid, rig.region, rig.width, rig.placement);
}

std::int32_t RefusedStackCount(const host::BaseContainer& data, const ProjectorSettings* record,
                               StackCount count) {
  const TightRig rig = ReadTightRig(data, record);
  return ReduceStackToFit(rig.grid, count, rig.region, rig.width, rig.placement);
}

void EnforceStackReach(host::BaseObject& object, std::int32_t changed_id,
                       const ProjectorSettings* record) {
  host::BaseContainer* data = object.GetDataInstance();
  // The change stands if the rig fits at the stored width or at the width that the illuminance
  // would solve for. The second test is made only after the first has failed.
  if (data == nullptr || !Get(*data, STACK_ENABLED) || RigHoldsThePicture(*data, record) ||
      RigHoldsThePicture(WithSolvedWidth(*data, record), record)) {
    return;
  }
  const std::string title = TakeBackStackChange(*data, changed_id, record);
  object.SetDirty(host::DIRTYFLAGS_DESCRIPTION);
  ShowMessageWhenMouseUp(title +
                         ": its lens shift cannot reach the image from where it would stand.\n\n"
                         "The projectors already in place and the image are left untouched. "
                         "Use a wider image, a lens with more shift, or fewer machines.");
}

bool ApplyStackOriginChange(const Placement& placement, RecordCache& cache) {
  // Returns before anything is stored, so the same difference is still found by a later
  // evaluation.
  if (!placement.moves.hold_state_restored) return false;
  host::BaseContainer& data = placement.data;
  // Stays at its defaults while the stack is switched off, so that switching it off is handled as
  // one more change of the grid.
  RigSettings settings;
  // This runs in every evaluation, and asking for the record checks the catalogue's file.
  if (Get(data, STACK_ENABLED)) {
    const ProjectorSettings* record = ProjectorRecordForObject(cache, data);
    // The size of its machines is unknown.
    if (!IsCustom(data) && LoadedRecord(record) == nullptr) return false;
    settings = ReadRigSettings(data, record);
  }
  const Point2 middle = StackOriginFromAnchor(settings.Grid());
  const host::Vector origin = {middle.x, middle.y, 0};
  const host::Vector change = origin - StackLegacyAppliedOrigin(data, settings);
  // The limit is a squared length, so changes below 0.00001 cm do not move the object. Storing the
  // origin here replaces the legacy anchor, whose offset is worked out from the present grid and
  // would change together with it.
  if (!(SquaredLength(change) >= 1e-10)) {
    if (!Has(data, STACK_APPLIED_ORIGIN)) Set(data, STACK_APPLIED_ORIGIN, origin);
    return false;
  }
  // Nothing has been written yet, so the change is still pending when a cache exists.
  if (placement.object.GetCache() == nullptr) return false;

  // Read before the object moves; it turns `change` from the axes of the rig into a world vector.
  const host::Matrix rig = BeamInWorld(placement.hold, placement.built, placement.object);
  const double width = FlooredWidth(data);
  // Has to come before StoredShift is read below, so that the old shift and the move are both
  // expressed in the present width. STACK_SHIFT_WIDTH then records the width that the new shift
  // belongs to.
  ScaleRigShift(data, width);
  StoreShift(data, ShiftAfterRigMove(StoredShift(data), {change.x, change.y}, width));
  // Marks the move as done; without it the next evaluation would move the object again.
  Set(data, STACK_APPLIED_ORIGIN, origin);
  Set(data, STACK_SHIFT_WIDTH, width);
  MoveRigBy(placement, TransformDirection(rig, change));
  placement.object.SetDirty(host::DIRTYFLAGS_DATA);
  return true;
}

void MoveRigBy(const Placement& placement, const host::Vector& move) {
  // A squared length again: moves below 0.000001 cm are dropped.
  if (!(SquaredLength(move) >= 1e-12)) return;
  MoveOriginTo(placement, placement.object.GetMg().off + move);
  // These are world points and have to travel with the object to keep its aim; one that is not set
  // stays unset. The hold state is changed through a const placement, so the caller sees the new
  // points, and StoreAimData must follow them.
  for (std::optional<host::Vector>* point : {&placement.hold.lens_anchor, &placement.hold.target}) {
    if (point->has_value()) **point += move;
  }
  StoreAimData(placement);
}

}  // namespace kavel
