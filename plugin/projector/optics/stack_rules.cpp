/*
 * Holds the gap and lens shift of a stacked rig to what the lenses can reach, and writes the texts
 * about the rig. The stored shift contains a part that makes up for the rig's applied origin,
 * worked out for the width in STACK_SHIFT_WIDTH; ShiftOfOneMachine takes that part out and
 * ScaleRigShift renews it for a new width. HoldRigWithinLens settles the gap first and the shift
 * last. Each step stores its result in the container, so rig settings read earlier are outdated
 * once the gap changes.
 */
#include "plugin/projector/optics/stack_rules.h"

#include <cmath>

#include "engine/display/rig_texts.h"
#include "engine/placement/shift_limits.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/optics_readers.h"

namespace kavel {
namespace {

StackGrid GridInMetres(const RigSettings& rig) {
  return {rig.tiled, rig.rows, rig.columns, CentimetresAsMetres(rig.vertical_pitch),
          CentimetresAsMetres(rig.horizontal_pitch)};
}

MachineLoad LoadOfOneMachine(const host::BaseContainer& data, const ProjectorSettings* record) {
  // Without a record only the typed lumens are known, and a negative entry counts as 0. The other
  // figures keep their defaults.
  if (record == nullptr) return {.lumens = std::fmax(Get(data, CUSTOM_LUMENS), 0)};
  return {.lumens = record->Lumens,
          .weight_kg = record->Weight,
          .power_w = record->PowerNormal220,
          .loss_percent = RecordLensLoss(record, Get(data, PROJECTOR_THROW_RATIO))};
}

void WriteUnitLines(host::BaseContainer& data, const RigSettings& rig, const ShiftRegion& region) {
  const RigPicture picture{.width = FlooredWidth(data),
                           .matrix_width = static_cast<double>(Get(data, COMPUTED_MATRIX_WIDTH)),
                           .matrix_height = static_cast<double>(Get(data, COMPUTED_MATRIX_HEIGHT))};
  std::vector<StackUnitShift> units;
  if (rig.IsStacked()) {
    units = SolveStackUnitShifts(rig.Grid(), region, RigFits(data, rig, region), picture.width,
                                 StoredShift(data), kStackUnitLines);
  }
  std::vector<std::string> lines = RigUnitLines(rig, units, picture, kStackUnitLines);
  // Padding with empty lines clears what a larger rig left behind: with three lines in use, the
  // rest are stored blank.
  lines.resize(kStackUnitLines);
  std::int32_t index = 0;
  for (const std::string& line : lines) Set(data, StackUnitLine(index++), line);
}

// The picture's width for which the shift makes up for the rig.
double WidthOfRigShift(const host::BaseContainer& data) {
  return PositiveOr(data, STACK_SHIFT_WIDTH, FlooredWidth(data));
}

// Returns whether the gap is held to what the lenses make up for where the picture is.
bool NarrowGapToPicture(host::BaseContainer& data, const ProjectorSettings* record,
                        const RigSettings& rig, double width) {
  // Without a gap between the machines there is nothing to narrow.
  if (!rig.IsStacked() || !(rig.horizontal_pitch > rig.machine_width)) return false;
  RigSettings closed = rig;
  closed.horizontal_pitch = rig.machine_width;
  // The shift is first clamped as if the machines stood side by side without a gap, so the widest
  // pitch is measured at a shift that the closed rig allows. This also stores a fit, which the
  // final clamp in HoldRigWithinLens replaces.
  ClampStoredShift(data, record, closed, width);

  constexpr double kReleaseMargin = 0.002;  // metres
  StackGrid grid = GridInMetres(rig);
  const double own = grid.cross_pitch;
  // The margin keeps the held state from flickering. With a pitch of 0.600 m, a reach of 0.602 m
  // or more releases the gap, one from 0.600 m up to that leaves the flag as it was, and a smaller
  // one narrows the gap.
  grid.cross_pitch += kReleaseMargin;
  const double least = CentimetresAsMetres(rig.machine_width);
  const double widest = MaxCrossPitchAtShift(grid, SlidePolygonForObject(data, record), least,
                                             CentimetresAsMetres(width), StoredShift(data));
  if (widest >= grid.cross_pitch) return false;
  if (widest >= own) return Get(data, STACK_GAP_HELD);
  // Rounded down to whole millimetres, as rounding up could pass the limit: a pitch of 0.6537 m
  // for machines 0.5 m wide leaves 0.1537 m, stored as 15.3 cm.
  Set(data, STACK_GAP, std::floor((widest - least) * 1000) / 1000 * kHostUnitsPerMetre);
  return true;
}

}  // namespace

Point2 ShiftOfOneMachine(const host::BaseContainer& data) {
  const host::Vector origin = Get(data, STACK_APPLIED_ORIGIN);
  return ShiftAfterRigMove(StoredShift(data), {-origin.x, -origin.y}, WidthOfRigShift(data));
}

RigRequest ReadRigRequest(const host::BaseContainer& data) {
  return {.shift = ShiftOfOneMachine(data),
          .gap = Get(data, STACK_GAP),
          .gap_held = Get(data, STACK_GAP_HELD)};
}

void RestoreRigRequest(host::BaseContainer& data, const RigRequest& asked) {
  SetIfChanged(data, STACK_GAP, asked.gap);
  SetIfChanged(data, STACK_GAP_HELD, asked.gap_held);
  // Skipping an equal shift avoids the rounding of a needless move there and back.
  if (ShiftOfOneMachine(data) == asked.shift) return;
  const host::Vector origin = Get(data, STACK_APPLIED_ORIGIN);
  // The inverse of ShiftOfOneMachine: same width, opposite direction.
  StoreShift(data, ShiftAfterRigMove(asked.shift, {origin.x, origin.y}, WidthOfRigShift(data)));
}

bool ScaleRigShift(host::BaseContainer& data, double width) {
  const host::Vector origin = Get(data, STACK_APPLIED_ORIGIN);
  if (origin == host::Vector()) {
    // Without an applied origin no part of the shift belongs to the rig, and a width left here
    // would cause a false rescaling later.
    Remove(data, STACK_SHIFT_WIDTH);
    return false;
  }
  const double before = Get(data, STACK_SHIFT_WIDTH);
  const bool scaled = before > 0 && before != width;
  if (scaled) {
    // ShiftOfOneMachine still has to see the old width, so the new one is stored only afterwards.
    // Shifts count in image widths: an offset of 20 cm is 0.1 at a width of 200 cm but 0.05 at 400
    // cm.
    StoreShift(data, ShiftAfterRigMove(ShiftOfOneMachine(data), {origin.x, origin.y}, width));
  }
  Set(data, STACK_SHIFT_WIDTH, width);
  return scaled;
}

bool ClampStackGap(host::BaseContainer& data, const ProjectorSettings* record,
                   const RigSettings& rig, double width) {
  const StackGap stored{.cross_pitch_min_m = CentimetresAsMetres(rig.machine_width),
                        .gap = CentimetresAsMetres(Get(data, STACK_GAP)),
                        .held = Get(data, STACK_GAP_HELD)};
  const GapLimitResult limit = LimitStackRowPitchToRegion(
      GridInMetres(rig), SlidePolygonForObject(data, record), stored, CentimetresAsMetres(width));
  if (limit.changed) Set(data, STACK_GAP, limit.gap * kHostUnitsPerMetre);
  SetIfChanged(data, STACK_GAP_HELD, limit.held);
  // True tells the caller that the pitch in `rig` no longer matches the stored gap.
  return limit.changed;
}

void ClampStoredShift(host::BaseContainer& data, const ProjectorSettings* record,
                      const RigSettings& rig, double width) {
  const Point2 stored = StoredShift(data);
  const ShiftClampResult clamped =
      ClampStackShiftToRegion(GridInMetres(rig), SlidePolygonForObject(data, record),
                              IsCustom(data), stored, CentimetresAsMetres(width));
  if (clamped.h != stored.x) Set(data, PROJECTOR_SHIFT_H, clamped.h);
  if (clamped.v != stored.y) Set(data, PROJECTOR_SHIFT_V, clamped.v);
  // Stored on every call, since RigFits and the layout text rely on this verdict instead of
  // working it out again.
  Set(data, STACK_FITS, clamped.rig_fits);
}

RigSettings HoldRigWithinLens(host::BaseContainer& data, const ProjectorSettings* record,
                              const RigSettings& rig, double width) {
  const bool held = NarrowGapToPicture(data, record, rig, width);
  RigSettings left = held ? ReadRigSettings(data, record) : rig;
  if (ClampStackGap(data, record, left, width)) left = ReadRigSettings(data, record);
  // ClampStackGap stores a held flag of its own, so the one for the narrowed gap is set again
  // after it.
  if (held) Set(data, STACK_GAP_HELD, true);
  ClampStoredShift(data, record, left, width);
  return left;
}

bool RigFits(const host::BaseContainer& data, const RigSettings& rig, const ShiftRegion& region) {
  // Before the first clamp no verdict is stored, and the fit is then computed from the grid and
  // the region.
  if (Has(data, STACK_FITS)) return Get(data, STACK_FITS);
  return TiledFootprintFits(rig.Grid(), region, FlooredWidth(data));
}

void WriteRigTexts(host::BaseContainer& data, const ProjectorSettings* record,
                   const RigSettings& rig) {
  const ShiftRegion region = SlidePolygonForObject(data, record);
  Set(data, STACK_LAYOUT_TEXT,
      RigLayoutText(rig, {.fits = Get(data, STACK_FITS),
                          .has_image_circle = RegionHasArea(region),
                          .gap_held = Get(data, STACK_GAP_HELD)}));
  const MachineLoad machine = LoadOfOneMachine(data, record);
  const RigLoadTotals totals = StackRigTotals(StackUnitCount(rig.Grid()), machine);
  Set(data, STACK_LIGHT_TEXT,
      RigLightText(totals, machine.lumens, Get(data, PROJECTOR_THROW_RATIO)));
  Set(data, STACK_LOAD_TEXT, RigLoadText(totals));
  WriteUnitLines(data, rig, region);
}

}  // namespace kavel
