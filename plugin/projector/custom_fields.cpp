/*
 * Moves a custom projector between its object's container, the engine's fields and a preset. The
 * same two tables drive reading and writing, so both cover the same parameters. The frame's switch
 * lies outside the tables: reading derives it from the frame choice, and applying a preset writes
 * it back as a choice. The vector of the body's size is built from the stored sizes, so it has to
 * be synced after they are written.
 */
#include "plugin/projector/custom_fields.h"

#include <algorithm>

#include "engine/catalogue/stack_frames.h"
#include "engine/placement/choice_ids.h"
#include "engine/presets/procedural_preset.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/projector/custom_field_table.h"

namespace kavel {
namespace {

// Anything but the two bent types becomes the straight lens, so an unknown number is not stored as
// a type.
std::int32_t KnownLensType(std::int32_t type) {
  return type == kLensBent90 || type == kLensBent180 ? type : kLensStraight;
}

}  // namespace

ShiftTravel ReadCustomShiftTravel(const host::BaseContainer& parameters) {
  // The floor of 1 prevents a division by zero: an empty container gives 1 by 1 and an aspect of
  // 1.
  const double width = std::max(1, parameters.GetInt32(CUSTOM_MATRIX_WIDTH));
  const double height = std::max(1, parameters.GetInt32(CUSTOM_MATRIX_HEIGHT));
  const double aspect = height / width;
  // Travel is in image widths, so the picture measures 1 across and `aspect` upwards. With a 1920
  // by 1200 matrix the aspect is 0.625, and a fraction of 0.5 gives 0.25 sideways but 0.15625 up
  // or down.
  const auto travel = [&](std::int32_t id, double picture) {
    return AsFraction(parameters.GetFloat(id)) * picture / 2;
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
        parameters.GetFloat(number.id) * (number.is_length ? kMetresPerHostUnit : 1);
  }
  for (const CustomInteger& integer : kCustomIntegers) {
    fields.*integer.field = parameters.GetInt32(integer.id);
  }
  // True only when the choice and the legacy switch together resolve to the custom frame.
  fields.FrameEnabled =
      ResolveStackFrameChoice(parameters.GetInt32(PROJECTOR_FRAME_CHOICE),
                              parameters.GetBool(PROJECTOR_LEGACY_CUSTOM_FRAME)) ==
      kCustomFrameChoice;
  return fields;
}

void WriteCustomFields(host::BaseContainer& parameters, const CustomProjectorFields& fields,
                       bool round) {
  for (const CustomInteger& integer : kCustomIntegers) {
    parameters.SetData(integer.id, fields.*integer.field);
  }
  // Has to follow the loop, which has just stored the raw type under the same parameter.
  parameters.SetData(CUSTOM_LENS_TYPE, KnownLensType(fields.LensType));
  const auto length = [round](double metres) {
    return round ? LengthParameter(metres) : metres * kHostUnitsPerMetre;
  };
  for (const CustomNumber& number : kCustomNumbers) {
    const double value = fields.*number.field;
    parameters.SetData(number.id, number.is_length ? length(value) : value);
  }
}

void SyncCustomBodySize(host::BaseContainer& parameters) {
  const auto size = [&](std::int32_t id, double usual) {
    const double stored = parameters.GetFloat(id);
    // A missing, zero or negative size falls back to the usual one, so an empty container gives 80
    // by 40 by 110. The single sizes themselves are not corrected.
    return stored > 0 ? stored : usual;
  };
  parameters.SetData(CUSTOM_BODY_SIZE,
                     host::Vector(size(CUSTOM_BODY_WIDTH, 80), size(CUSTOM_BODY_HEIGHT, 40),
                                  size(CUSTOM_BODY_DEPTH, 110)));
}

void ApplyCustomProjectorPreset(host::BaseContainer& parameters,
                                const CustomProjectorPreset& preset) {
  const CustomProjectorFields fields = CustomProjectorFieldsFromPreset(preset);
  WriteCustomFields(parameters, fields, false);
  parameters.SetData(PROJECTOR_FRAME_CHOICE,
                     fields.FrameEnabled ? kCustomFrameChoice : kNoFrameChoice);
  // Reading resolves the choice together with this switch, so a value left over from before must
  // not take part.
  parameters.SetData(PROJECTOR_LEGACY_CUSTOM_FRAME, false);
  SyncCustomBodySize(parameters);
}

CustomProjectorPreset CustomProjectorPresetFromObject(const host::BaseContainer& parameters,
                                                      const host::String& name) {
  return CustomProjectorPresetFromFields(ReadCustomProjectorFields(parameters), ToStdString(name));
}

}  // namespace kavel
