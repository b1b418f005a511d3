/*
 * Lays out the units of a stacked rig, chooses the distances between them and adds up the rig's
 * light and load. Resolving the pitch lets a frame override the datasheet, and turns to the typed
 * value or the body height only if neither supplied one. The anchor functions return zero unless
 * tiling is on, while TileOffset() computes a position regardless.
 */
#include "engine/placement/stack_rig.h"

#include <algorithm>

#include "engine/math/counts.h"
#include "engine/placement/choice_ids.h"

namespace kavel {
namespace {

enum class FrameKind { kNone, kCustom, kCatalogue };

// A catalogue frame other than the model's own is treated as no frame.
FrameKind ChosenFrame(const StackRigInputs& inputs) {
  if (inputs.frame_choice_id == kCustomFrameChoice) return FrameKind::kCustom;
  const bool own_frame =
      inputs.has_database && !inputs.is_custom &&
      ChoiceSelectsDatabaseId(inputs.frame_choice_id, inputs.db_frame_accessory_id);
  return own_frame ? FrameKind::kCatalogue : FrameKind::kNone;
}

void TakePublishedPitch(const StackRigInputs& inputs, FrameKind frame, double floor,
                        StackRig& rig) {
  if (inputs.has_database && !inputs.is_custom) {
    rig.model_max = inputs.datasheet_max;
    if (inputs.datasheet_pitch_m > 0) {
      rig.pitch = inputs.datasheet_pitch_m;
      rig.pitch_source = kPitchFromDatasheet;
    }
  }
  if (frame == FrameKind::kNone) return;
  rig.has_frame = true;
  // With a frame, the model's own limit no longer applies. The datasheet pitch set above stays
  // unless the frame supplies a usable one.
  rig.model_max = 0;
  if (frame == FrameKind::kCustom) {
    rig.frame_is_custom = true;
    if (inputs.custom_frame_h_m >= floor) {
      rig.pitch = inputs.custom_frame_h_m;
      rig.pitch_source = kPitchFromCustomFrame;
    }
    return;
  }
  rig.frame_max_table = inputs.db_frame_max_table;
  rig.frame_max_ceiling = inputs.db_frame_max_ceiling;
  if (inputs.db_frame_pitch_m > 0) {
    rig.pitch = inputs.db_frame_pitch_m;
    rig.pitch_source = kPitchFromFrame;
  }
}

// Used when neither the datasheet nor the frame determines the pitch.
void TakeTypedOrBodyPitch(const StackRigInputs& inputs, bool frame_has_model, double floor,
                          StackRig& rig) {
  const double typed = std::max(0.0, inputs.typed_pitch_m);
  if (typed >= floor) {
    rig.pitch = typed;
    rig.pitch_source = kPitchTyped;
  } else {
    rig.pitch = std::max({0.0, floor, inputs.body_h_m});
  }
  // A frame taller than the pitch raises it without changing the source: a typed 0.5 with a 0.6
  // frame gives 0.6, still marked as typed.
  if (frame_has_model && inputs.db_frame_h_m > floor) {
    rig.pitch = std::max(rig.pitch, inputs.db_frame_h_m);
  }
}

double LeastCrossPitch(const StackRigInputs& inputs, FrameKind frame, bool frame_has_model,
                       double floor) {
  const double least = std::max({0.0, floor, inputs.body_w_m});
  if (frame == FrameKind::kCustom) return std::max(least, inputs.custom_frame_w_m);
  if (frame_has_model && inputs.db_frame_w_m > floor) return std::max(least, inputs.db_frame_w_m);
  return least;
}

}  // namespace

std::int32_t GridUnitCount(const StackGrid& grid) {
  return CountProduct(grid.units, grid.units_cross);
}

bool TilingEnabled(const StackGrid& grid) {
  return grid.enabled && GridUnitCount(grid) > 1;
}

std::int32_t StackUnitCount(const StackGrid& grid) {
  return TilingEnabled(grid) ? GridUnitCount(grid) : 1;
}

Point2 TileOffset(const StackGrid& grid, std::int32_t row, std::int32_t column) {
  // Dividing by 2.0 keeps the half steps of even counts: two rows 0.5 apart lie at -0.25 and 0.25,
  // three at -0.5, 0 and 0.5.
  return {(column - (std::max(grid.units_cross, 1) - 1) / 2.0) * grid.cross_pitch,
          (row - (std::max(grid.units, 1) - 1) / 2.0) * grid.pitch};
}

Point2 StackOriginFromAnchor(const StackGrid& grid) {
  if (!TilingEnabled(grid)) return {};
  return {0, (std::max(grid.units, 1) - 1) * 0.5 * grid.pitch};
}

Point2 StackAnchorOffset(const StackGrid& grid, StackAnchor anchor) {
  if (!TilingEnabled(grid)) return {};
  double row = 0;
  // Integer division picks row 2 for both 4 and 5 units.
  if (anchor == kAnchorMiddle) row = grid.units / 2;
  if (anchor == kAnchorTop) row = grid.units - 1.0;
  // The column index is rounded down while the centre is not, so 4 columns give half a cross pitch
  // and 5 give 0.
  return {(grid.units_cross / 2 - (grid.units_cross - 1.0) / 2) * grid.cross_pitch,
          row * grid.pitch};
}

StackRig ResolveStackPitch(const StackRigInputs& inputs, double floor) {
  StackRig rig;
  const FrameKind frame = ChosenFrame(inputs);
  // Runs before the check of `enabled`, so a rig that is off still carries its frame, limits and
  // published pitch.
  TakePublishedPitch(inputs, frame, floor, rig);
  rig.enabled = inputs.enabled;
  if (!rig.enabled) return rig;

  rig.units = std::max(inputs.units, 1);
  rig.units_cross = std::max(inputs.units_cross, 1);
  const bool frame_has_model = frame == FrameKind::kCatalogue && inputs.db_frame_has_mesh;
  // The rig starts out with this source, so finding it here means that nothing above supplied a
  // pitch. Another default in StackRig would break this test.
  if (rig.pitch_source == kPitchFromBodyHeight) {
    TakeTypedOrBodyPitch(inputs, frame_has_model, floor, rig);
  }
  rig.cross_pitch_min_m = LeastCrossPitch(inputs, frame, frame_has_model, floor);
  // A negative gap counts as 0, so the units never come closer than the minimum.
  rig.cross_pitch = rig.cross_pitch_min_m + std::max(0.0, inputs.extra_gap_cross_m);
  // The cast comes first so that the product cannot overflow int32.
  rig.lumens_factor = static_cast<double>(rig.units) * rig.units_cross;
  return rig;
}

const char* PitchSourceName(PitchSource source) {
  switch (source) {
    case kPitchFromDatasheet:
      return "DATASHEET";
    case kPitchTyped:
      return "TYPED";
    case kPitchFromBodyHeight:
      return "BODY_HEIGHT";
    case kPitchFromFrame:
      return "FRAME";
    case kPitchFromCustomFrame:
      return "CUSTOM_FRAME";
    default:
      return "?";
  }
}

RigLoadTotals StackRigTotals(std::int32_t units, const MachineLoad& machine) {
  RigLoadTotals totals;
  totals.machines = std::max(units, 1);
  // A loss above 100 is capped, which keeps the light on screen from turning negative. Two
  // machines of 5000 lumens at 10 percent loss give 10000 for the rig and 9000 on screen.
  if (machine.loss_percent > 0) totals.loss_percent = std::min(machine.loss_percent, 100.0);
  totals.lumens_published = machine.lumens > 0;
  if (totals.lumens_published) {
    totals.rig_lumens = machine.lumens * totals.machines;
    totals.on_screen_lumens = totals.rig_lumens * (1 - totals.loss_percent / 100);
  }
  totals.has_weight = machine.weight_kg > 0;
  totals.has_power = machine.power_w > 0;
  totals.load_published = totals.has_weight || totals.has_power;
  if (totals.has_weight) totals.weight_kg = machine.weight_kg * totals.machines;
  if (totals.has_power) totals.power_w = machine.power_w * totals.machines;
  return totals;
}

}  // namespace kavel
