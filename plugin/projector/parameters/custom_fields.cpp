/*
 * Moves a custom projector between its object's parameters, the CustomProjectorFields struct and a
 * preset. Reading and writing loop over the same tables, with lengths in centimetres in the object
 * and in metres in the struct. The frame switch is outside the tables: reading derives it from the
 * effective frame choice, and ApplyCustomProjectorPreset stores it as a choice.
 */
#include "plugin/projector/parameters/custom_fields.h"

#include <algorithm>

#include "engine/placement/choice_ids.h"
#include "engine/presets/procedural_preset.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/projector/parameters/custom_field_table.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// Any value other than the two bent types becomes the straight lens.
std::int32_t KnownLensType(std::int32_t type) {
  return type == kLensBent90 || type == kLensBent180 ? type : kLensStraight;
}

}  // namespace

ShiftTravel ReadCustomShiftTravel(const host::BaseContainer& parameters) {
  // At least 1 pixel each way, so that a missing size, which reads as 0, cannot cause a division
  // by zero.
  const double width = std::max(1, Get(parameters, CUSTOM_MATRIX_WIDTH));
  const double height = std::max(1, Get(parameters, CUSTOM_MATRIX_HEIGHT));
  const double aspect = height / width;
  // Travel is measured in picture widths, as a fraction of half the picture's side. A matrix of
  // 1920 x 1200 has an aspect of 0.625, so an upward shift of 0.5 gives 0.5 * 0.625 / 2 = 0.15625.
  const auto travel = [&](const Param<double>& param, double picture) {
    return AsFraction(Get(parameters, param)) * picture / 2;
  };
  return {.up = travel(CUSTOM_SHIFT_UP, aspect),
          .down = travel(CUSTOM_SHIFT_DOWN, aspect),
          .left = travel(CUSTOM_SHIFT_LEFT, 1),
          .right = travel(CUSTOM_SHIFT_RIGHT, 1),
          .aspect = aspect};
}

CustomProjectorFields ReadCustomProjectorFields(const host::BaseContainer& parameters) {
  CustomProjectorFields fields;
  for (const CustomNumber& number : kCustomNumbers) {
    fields.*number.field =
        Get(parameters, number.param) * (number.is_length ? kMetresPerHostUnit : 1);
  }
  for (const CustomInteger& integer : kCustomIntegers) {
    fields.*integer.field = Get(parameters, integer.param);
  }
  fields.FrameEnabled = EffectiveFrameChoice(parameters) == kCustomFrameChoice;
  return fields;
}

void WriteCustomFields(host::BaseContainer& parameters, const CustomProjectorFields& fields,
                       bool round) {
  for (const CustomInteger& integer : kCustomIntegers) {
    Set(parameters, integer.param, fields.*integer.field);
  }
  // Has to follow the loop, which has just written the type unchecked.
  Set(parameters, CUSTOM_LENS_TYPE, KnownLensType(fields.LensType));
  const auto length = [round](double metres) {
    return round ? LengthParameter(metres) : metres * kHostUnitsPerMetre;
  };
  for (const CustomNumber& number : kCustomNumbers) {
    const double value = fields.*number.field;
    Set(parameters, number.param, number.is_length ? length(value) : value);
  }
}

void SyncCustomBodySize(host::BaseContainer& parameters) {
  Set(parameters, CUSTOM_BODY_SIZE, CustomBodySize(parameters));
}

void ApplyCustomProjectorPreset(host::BaseContainer& parameters,
                                const CustomProjectorPreset& preset) {
  const CustomProjectorFields fields = CustomProjectorFieldsFromPreset(preset);
  WriteCustomFields(parameters, fields, /*round=*/false);
  Set(parameters, PROJECTOR_FRAME_CHOICE,
      fields.FrameEnabled ? kCustomFrameChoice : kNoFrameChoice);
  // Older scenes choose the custom frame with this switch; left on, it would contradict a preset
  // without a frame.
  Set(parameters, PROJECTOR_LEGACY_CUSTOM_FRAME, false);
  // Has to come after WriteCustomFields, since the vector is built from the three dimensions
  // stored there.
  SyncCustomBodySize(parameters);
}

CustomProjectorPreset CustomProjectorPresetFromObject(const host::BaseContainer& parameters,
                                                      const host::String& name) {
  return CustomProjectorPresetFromFields(ReadCustomProjectorFields(parameters), ToStdString(name));
}

}  // namespace kavel
