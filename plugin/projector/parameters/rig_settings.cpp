/*
 * Turns a projector's parameters and its catalogue record into the figures of its stack and the
 * region of its lens shift. For the stack, the parameters fill a StackRigInputs in metres, a
 * loaded record then overrides the body size and adds frame and datasheet figures, and
 * ResolveStackPitch works out the rig, whose lengths go back into host units. A custom projector
 * takes both results from its own parameters.
 */
#include "plugin/projector/parameters/rig_settings.h"

#include <algorithm>

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

constexpr double kSmallestPitch = 0.01;  // metres

StackRigInputs RigInputsOfParameters(const host::BaseContainer& data) {
  const auto metres = [&](const Param<double>& param) {
    return Get(data, param) * kMetresPerHostUnit;
  };
  // Columns are bounded first, as the rows get what they leave of kMaxStackUnits. The division
  // rounds down, so rows times columns stays within that limit. A column count of 0 or less
  // divides by 1 instead; only upper bounds are applied here, and such counts are passed on as
  // they are.
  const std::int32_t columns = std::min(Get(data, STACK_COLUMNS), kMaxStackColumns);
  return {.enabled = Get(data, STACK_ENABLED),
          .units = std::min(Get(data, STACK_ROWS), kMaxStackUnits / std::max(columns, 1)),
          .units_cross = columns,
          .is_custom = IsCustom(data),
          .custom_frame_w_m = metres(CUSTOM_FRAME_WIDTH),
          .custom_frame_h_m = metres(CUSTOM_FRAME_HEIGHT),
          .typed_pitch_m = metres(STACK_TYPED_PITCH),
          .body_h_m = metres(CUSTOM_BODY_HEIGHT),
          .body_w_m = metres(CUSTOM_BODY_WIDTH),
          .extra_gap_cross_m = metres(STACK_GAP),
          .frame_choice_id = EffectiveFrameChoice(data)};
}

// Must run after RigInputsOfParameters, whose body size it replaces. Sizes in the record are in
// host units and are converted, while the stack heights are handed over unscaled.
void AddCatalogueFigures(StackRigInputs& inputs, const ProjectorSettings& record) {
  inputs.has_database = true;
  inputs.datasheet_pitch_m = record.StackHeightWNF;
  inputs.datasheet_max = record.StackMaxWNF;
  inputs.db_frame_pitch_m = record.FrameStackHeight;
  inputs.db_frame_has_mesh = record.FrameHasMesh;
  inputs.db_frame_w_m = record.FrameSize.x * kMetresPerHostUnit;
  inputs.db_frame_h_m = record.FrameSize.y * kMetresPerHostUnit;
  inputs.db_frame_max_table = record.FrameStackMaxTableMount;
  inputs.db_frame_max_ceiling = record.FrameStackMaxCeilingMount;
  inputs.body_h_m = record.BodySize.y * kMetresPerHostUnit;
  inputs.body_w_m = record.BodySize.x * kMetresPerHostUnit;
  inputs.db_frame_accessory_id = record.HasFrame ? record.FrameIdAccessory : 0;
}

std::string FrameName(const StackRig& rig, const ProjectorSettings* record) {
  // Tested first because a custom frame has its name without any record.
  if (rig.frame_is_custom) return "Custom frame";
  return rig.has_frame && record != nullptr ? record->FrameLabel : "";
}

}  // namespace

RigSettings ReadRigSettings(const host::BaseContainer& data, const ProjectorSettings* record) {
  StackRigInputs inputs = RigInputsOfParameters(data);
  // The record is left out for a custom projector, as it would overwrite the body size that was
  // typed.
  if (!inputs.is_custom && LoadedRecord(record) != nullptr) AddCatalogueFigures(inputs, *record);
  const StackRig rig = ResolveStackPitch(inputs, kSmallestPitch);
  // Rows and columns are taken from the resolved rig, not from the container, so that they belong
  // to the same result as the pitches.
  return {.tiled = rig.enabled,
          .rows = rig.units,
          .columns = rig.units_cross,
          .vertical_pitch = rig.pitch * kHostUnitsPerMetre,
          .horizontal_pitch = rig.cross_pitch * kHostUnitsPerMetre,
          .machine_width = rig.cross_pitch_min_m * kHostUnitsPerMetre,
          .pitch_source = static_cast<PitchSource>(rig.pitch_source),
          .model_stack_limit = rig.model_max,
          .frame_in_use = rig.has_frame,
          .custom_frame = rig.frame_is_custom,
          .frame_name = FrameName(rig, record),
          .frame_table_limit = rig.frame_max_table,
          .frame_hung_limit = rig.frame_max_ceiling,
          .unit_count = rig.lumens_factor};
}

ShiftRegion SlidePolygonForObject(const host::BaseContainer& data,
                                  const ProjectorSettings* record) {
  if (IsCustom(data)) return CustomShiftZoneRegion(ReadCustomShiftTravel(data));
  // Fewer than three points enclose no area, so the region stays at its defaults.
  if (LoadedRecord(record) == nullptr || record->ImageCirclePoints.size() < 3) return {};
  return {.polygon = record->ImageCirclePoints,
          .aspect = record->Aspect > 1e-6 ? record->Aspect : 1};
}

}  // namespace kavel
