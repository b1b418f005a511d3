// The values of a custom projector: the parameter that keeps each, its name in JSON and its field.
#pragma once

#include <cstdint>

#include "engine/presets/custom_projector.h"
#include "plugin/projector/parameters.h"

namespace kavel {

// Ties a parameter to a struct member by a pointer to member, so that one loop can copy all rows
// in either direction through `fields.*number.field`. A number without a row is passed over by
// those loops.
struct CustomNumber {
  std::int32_t id;
  // Need not resemble the parameter's name: kCustomLensRotation goes by lens_rotation_deg.
  const char* key;
  double CustomProjectorFields::*field;
  // Reading turns a stored 80 into 0.8 when this is set, and writing turns it back. Ratios, shifts
  // and angles leave it false and pass unchanged.
  bool is_length = false;  // centimetres in the object, metres elsewhere
};

// The trailing `true` marks a length. A length entered without it would be off by a factor of 100
// in both directions.
inline constexpr CustomNumber kCustomNumbers[] = {
    {parameter::kCustomLumens, "lumens", &CustomProjectorFields::Lumens},
    {parameter::kCustomThrowRatioMin, "throw_ratio_min", &CustomProjectorFields::ThrowRatioMin},
    {parameter::kCustomThrowRatioMax, "throw_ratio_max", &CustomProjectorFields::ThrowRatioMax},
    {parameter::kCustomBodyWidth, "body_width", &CustomProjectorFields::BodyWidth, true},
    {parameter::kCustomBodyHeight, "body_height", &CustomProjectorFields::BodyHeight, true},
    {parameter::kCustomBodyDepth, "body_depth", &CustomProjectorFields::BodyDepth, true},
    {parameter::kCustomLensDiameter, "lens_diameter", &CustomProjectorFields::LensDiameter, true},
    {parameter::kCustomLensL1, "lens_l1", &CustomProjectorFields::LensL1, true},
    {parameter::kCustomLensOffsetX, "lens_offset_x", &CustomProjectorFields::LensOffsetX, true},
    {parameter::kCustomLensOffsetY, "lens_offset_y", &CustomProjectorFields::LensOffsetY, true},
    {parameter::kCustomShiftUp, "shift_up", &CustomProjectorFields::ShiftUp},
    {parameter::kCustomShiftDown, "shift_down", &CustomProjectorFields::ShiftDown},
    {parameter::kCustomShiftLeft, "shift_left", &CustomProjectorFields::ShiftLeft},
    {parameter::kCustomShiftRight, "shift_right", &CustomProjectorFields::ShiftRight},
    {parameter::kCustomCenterLensX, "center_lens_x", &CustomProjectorFields::CenterLensX},
    {parameter::kCustomCenterLensY, "center_lens_y", &CustomProjectorFields::CenterLensY},
    {parameter::kCustomLensL2, "lens_l2", &CustomProjectorFields::LensL2, true},
    {parameter::kCustomLensL3, "lens_l3", &CustomProjectorFields::LensL3, true},
    {parameter::kCustomLensRotation, "lens_rotation_deg", &CustomProjectorFields::LensRotationDeg},
    {parameter::kCustomFrameWidth, "frame_width", &CustomProjectorFields::FrameWidth, true},
    {parameter::kCustomFrameHeight, "frame_height", &CustomProjectorFields::FrameHeight, true},
    {parameter::kCustomFrameDepth, "frame_depth", &CustomProjectorFields::FrameDepth, true},
    {parameter::kCustomFrameTubeDiameter, "frame_tube_diameter",
     &CustomProjectorFields::FrameTubeDiameter, true},
};

// Kept apart from CustomNumber because a pointer to an integer member has another type than one to
// a double. These values are copied without any change of unit.
struct CustomInteger {
  std::int32_t id;
  const char* key;
  std::int32_t CustomProjectorFields::*field;
};

// The h in matrix_h goes with the width and the v in matrix_v with the height. The lens type is
// copied raw from here; WriteCustomFields then stores it again, limited to the known types.
inline constexpr CustomInteger kCustomIntegers[] = {
    {parameter::kCustomMatrixWidth, "matrix_h", &CustomProjectorFields::MatrixH},
    {parameter::kCustomMatrixHeight, "matrix_v", &CustomProjectorFields::MatrixV},
    {parameter::kCustomLensType, "lens_type", &CustomProjectorFields::LensType},
};

}  // namespace kavel
