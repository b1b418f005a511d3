// The parameters of a projector object, grouped by subject. Lengths are centimetres.
#pragma once

#include <cstdint>

namespace kavel {

enum ProjectorParameters : std::int32_t {
  PROJECTOR_MODEL = 1002,  // catalogue ids
  PROJECTOR_LENS = 1003,   // 0: the model's default
  PROJECTOR_THROW_RATIO = 2008,
  PROJECTOR_QUAD_PIXEL = 2019,
  PROJECTOR_BODY_COLOUR = 4010,

  // 0 for a catalogue model; otherwise the parameters below describe the projector.
  PROJECTOR_IS_CUSTOM = 5000,
  CUSTOM_MATRIX_WIDTH = 5001,
  CUSTOM_MATRIX_HEIGHT = 5002,
  CUSTOM_LUMENS = 5003,
  CUSTOM_THROW_RATIO_MIN = 5004,
  CUSTOM_THROW_RATIO_MAX = 5005,
  CUSTOM_BODY_WIDTH = 5102,
  CUSTOM_BODY_HEIGHT = 5103,
  CUSTOM_BODY_DEPTH = 5104,
  CUSTOM_LENS_TYPE = 5201,
  CUSTOM_LENS_DIAMETER = 5202,
  CUSTOM_LENS_L1 = 5203,
  CUSTOM_LENS_OFFSET_X = 5204,
  CUSTOM_LENS_OFFSET_Y = 5205,
  CUSTOM_SHIFT_UP = 5206,  // fractions or percentages; see AsFraction
  CUSTOM_SHIFT_DOWN = 5207,
  CUSTOM_SHIFT_LEFT = 5208,
  CUSTOM_SHIFT_RIGHT = 5209,
  CUSTOM_LENS_L2 = 5211,
  CUSTOM_LENS_L3 = 5212,
  CUSTOM_LENS_ROTATION = 5213,  // degrees
  CUSTOM_CENTER_LENS_X = 5216,
  CUSTOM_CENTER_LENS_Y = 5217,
  CUSTOM_BODY_SIZE = 9044,  // the body's three dimensions, repeated as a vector

  // A menu value from engine/placement/choice_ids.h. Older scenes select the custom frame with
  // PROJECTOR_LEGACY_CUSTOM_FRAME instead.
  PROJECTOR_FRAME_CHOICE = 7030,
  PROJECTOR_LEGACY_CUSTOM_FRAME = 5301,
  CUSTOM_FRAME_WIDTH = 5302,
  CUSTOM_FRAME_HEIGHT = 5303,
  CUSTOM_FRAME_DEPTH = 5304,
  CUSTOM_FRAME_TUBE_DIAMETER = 5305,
  PROJECTOR_ACCESSORY_CHOICE = 7033,

  // Whether the projector keeps its light and its projection box under camera mapping.
  PROJECTOR_KEEPS_LIGHT = 9021,
};

}  // namespace kavel
