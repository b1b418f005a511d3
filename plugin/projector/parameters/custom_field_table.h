// The table that maps each value of a custom projector to its parameter, JSON key and struct field.
#pragma once

#include <cstdint>

#include "engine/presets/custom_projector.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {

// One floating-point value of a custom projector. ReadCustomProjectorFields and WriteCustomFields
// loop over these rows, so a row added to the table is both read and written without a change
// there.
struct CustomNumber {
  Param<double> param;
  const char* key;
  // A pointer to member, so that one loop can reach a different field for each row.
  double CustomProjectorFields::* field;
  // Reading converts such a value to metres and writing converts it back: 35 in the object is 0.35
  // in the struct. A length that lacks the flag would be off by a factor of 100.
  bool is_length = false;  // centimetres in the object, metres elsewhere
};

// Rows that leave out the last member are copied unconverted. The shifts therefore stay as
// entered, fraction or percentage, until ReadCustomShiftTravel passes them through AsFraction. The
// frame switch has no row, because it is derived from the frame choice.
inline constexpr CustomNumber kCustomNumbers[] = {
    {CUSTOM_LUMENS, "lumens", &CustomProjectorFields::Lumens},
    {CUSTOM_THROW_RATIO_MIN, "throw_ratio_min", &CustomProjectorFields::ThrowRatioMin},
    {CUSTOM_THROW_RATIO_MAX, "throw_ratio_max", &CustomProjectorFields::ThrowRatioMax},
    {CUSTOM_BODY_WIDTH, "body_width", &CustomProjectorFields::BodyWidth, true},
    {CUSTOM_BODY_HEIGHT, "body_height", &CustomProjectorFields::BodyHeight, true},
    {CUSTOM_BODY_DEPTH, "body_depth", &CustomProjectorFields::BodyDepth, true},
    {CUSTOM_LENS_DIAMETER, "lens_diameter", &CustomProjectorFields::LensDiameter, true},
    {CUSTOM_LENS_L1, "lens_l1", &CustomProjectorFields::LensL1, true},
    {CUSTOM_LENS_OFFSET_X, "lens_offset_x", &CustomProjectorFields::LensOffsetX, true},
    {CUSTOM_LENS_OFFSET_Y, "lens_offset_y", &CustomProjectorFields::LensOffsetY, true},
    {CUSTOM_SHIFT_UP, "shift_up", &CustomProjectorFields::ShiftUp},
    {CUSTOM_SHIFT_DOWN, "shift_down", &CustomProjectorFields::ShiftDown},
    {CUSTOM_SHIFT_LEFT, "shift_left", &CustomProjectorFields::ShiftLeft},
    {CUSTOM_SHIFT_RIGHT, "shift_right", &CustomProjectorFields::ShiftRight},
    {CUSTOM_CENTER_LENS_X, "center_lens_x", &CustomProjectorFields::CenterLensX},
    {CUSTOM_CENTER_LENS_Y, "center_lens_y", &CustomProjectorFields::CenterLensY},
    {CUSTOM_LENS_L2, "lens_l2", &CustomProjectorFields::LensL2, true},
    {CUSTOM_LENS_L3, "lens_l3", &CustomProjectorFields::LensL3, true},
    {CUSTOM_LENS_ROTATION, "lens_rotation_deg", &CustomProjectorFields::LensRotationDeg},
    {CUSTOM_FRAME_WIDTH, "frame_width", &CustomProjectorFields::FrameWidth, true},
    {CUSTOM_FRAME_HEIGHT, "frame_height", &CustomProjectorFields::FrameHeight, true},
    {CUSTOM_FRAME_DEPTH, "frame_depth", &CustomProjectorFields::FrameDepth, true},
    {CUSTOM_FRAME_TUBE_DIAMETER, "frame_tube_diameter", &CustomProjectorFields::FrameTubeDiameter,
     true},
};

// Kept apart from CustomNumber because the parameter and the member pointer have another type. No
// unit conversion applies.
struct CustomInteger {
  Param<std::int32_t> param;
  const char* key;
  std::int32_t CustomProjectorFields::* field;
};

// The lens type is copied like the others, but WriteCustomFields then stores it again through
// KnownLensType.
inline constexpr CustomInteger kCustomIntegers[] = {
    {CUSTOM_MATRIX_WIDTH, "matrix_h", &CustomProjectorFields::MatrixH},
    {CUSTOM_MATRIX_HEIGHT, "matrix_v", &CustomProjectorFields::MatrixV},
    {CUSTOM_LENS_TYPE, "lens_type", &CustomProjectorFields::LensType},
};

}  // namespace kavel
