// The parameters of a projector object, by what they hold. Lengths are centimetres.
#pragma once

#include <cstdint>

namespace kavel::parameter {

enum ProjectorParameter : std::int32_t {
  kModel = 1002,  // ids of the catalogue
  kLens = 1003,   // 0: the model's default
  kThrowRatio = 2008,
  kQuadPixel = 2019,
  kBodyColour = 4010,

  kIsCustom = 5000,  // 0: a model of the catalogue; else the projector that these describe
  kCustomMatrixWidth = 5001,
  kCustomMatrixHeight = 5002,
  kCustomLumens = 5003,
  kCustomThrowRatioMin = 5004,
  kCustomThrowRatioMax = 5005,
  kCustomBodyWidth = 5102,
  kCustomBodyHeight = 5103,
  kCustomBodyDepth = 5104,
  kCustomLensType = 5201,
  kCustomLensDiameter = 5202,
  kCustomLensL1 = 5203,
  kCustomLensOffsetX = 5204,
  kCustomLensOffsetY = 5205,
  kCustomShiftUp = 5206,  // shares or percentages, as AsFraction reads them
  kCustomShiftDown = 5207,
  kCustomShiftLeft = 5208,
  kCustomShiftRight = 5209,
  kCustomLensL2 = 5211,
  kCustomLensL3 = 5212,
  kCustomLensRotation = 5213,  // degrees
  kCustomCenterLensX = 5216,
  kCustomCenterLensY = 5217,
  kCustomBodySize = 9044,  // the three sizes of the body once more, as a vector

  // A menu value of engine/placement/choice_ids.h. In older scenes a switch stands for the custom
  // frame.
  kFrameChoice = 7030,
  kLegacyCustomFrame = 5301,
  kCustomFrameWidth = 5302,
  kCustomFrameHeight = 5303,
  kCustomFrameDepth = 5304,
  kCustomFrameTubeDiameter = 5305,
  kAccessoryChoice = 7033,
};

}  // namespace kavel::parameter
