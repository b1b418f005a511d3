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

std::int32_t KnownLensType(std::int32_t type) {
  return type == kLensBent90 || type == kLensBent180 ? type : kLensStraight;
}

}  // namespace

ShiftTravel ReadCustomShiftTravel(const host::BaseContainer& parameters) {
  const double width = std::max(1, parameters.GetInt32(parameter::kCustomMatrixWidth));
  const double height = std::max(1, parameters.GetInt32(parameter::kCustomMatrixHeight));
  const double aspect = height / width;
  const auto travel = [&](std::int32_t id, double picture) {
    return AsFraction(parameters.GetFloat(id)) * picture / 2;
  };
  return {.up = travel(parameter::kCustomShiftUp, aspect),
          .down = travel(parameter::kCustomShiftDown, aspect),
          .left = travel(parameter::kCustomShiftLeft, 1),
          .right = travel(parameter::kCustomShiftRight, 1),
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
  fields.FrameEnabled =
      ResolveStackFrameChoice(parameters.GetInt32(parameter::kFrameChoice),
                              parameters.GetBool(parameter::kLegacyCustomFrame)) ==
      kCustomFrameChoice;
  return fields;
}

void WriteCustomFields(host::BaseContainer& parameters, const CustomProjectorFields& fields,
                       bool round) {
  for (const CustomInteger& integer : kCustomIntegers) {
    parameters.SetData(integer.id, fields.*integer.field);
  }
  parameters.SetData(parameter::kCustomLensType, KnownLensType(fields.LensType));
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
    return stored > 0 ? stored : usual;
  };
  parameters.SetData(
      parameter::kCustomBodySize,
      host::Vector(size(parameter::kCustomBodyWidth, 80), size(parameter::kCustomBodyHeight, 40),
                   size(parameter::kCustomBodyDepth, 110)));
}

void ApplyCustomProjectorPreset(host::BaseContainer& parameters,
                                const CustomProjectorPreset& preset) {
  const CustomProjectorFields fields = CustomProjectorFieldsFromPreset(preset);
  WriteCustomFields(parameters, fields, false);
  parameters.SetData(parameter::kFrameChoice,
                     fields.FrameEnabled ? kCustomFrameChoice : kNoFrameChoice);
  parameters.SetData(parameter::kLegacyCustomFrame, false);
  SyncCustomBodySize(parameters);
}

CustomProjectorPreset CustomProjectorPresetFromObject(const host::BaseContainer& parameters,
                                                      const host::String& name) {
  return CustomProjectorPresetFromFields(ReadCustomProjectorFields(parameters), ToStdString(name));
}

}  // namespace kavel
