// Custom projectors, whose body and lens the user describes: their preset files, the fields stored
// on a projector object, and conversions between the two. Units are metres and degrees. Plain
// values; thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/presets/procedural_preset.h"

namespace kavel {

// The defaults are the values of a new projector.
struct CustomProjectorFields {
  double BodyWidth = 0.8;
  double BodyHeight = 0.4;
  double BodyDepth = 1.1;
  double LensOffsetX = 0;
  double LensOffsetY = 0;
  std::int32_t LensType = 0;  // as stored on the object; not necessarily a valid LensShape
  double LensDiameter = 0.16;
  double LensL1 = 0.15;
  double LensL2 = 0.2;
  double LensL3 = 0.15;
  double LensRotationDeg = 0;
  std::int32_t LensSegments = 24;
  std::int32_t LensBendSegments = 1;
  bool NamePlate = true;
  std::int32_t MatrixH = 1920;
  std::int32_t MatrixV = 1080;
  double Lumens = 5000;
  double ThrowRatioMin = 0.8;
  double ThrowRatioMax = 1.5;
  double ShiftUp = 1;  // fractions or percentages, as interpreted by AsFraction
  double ShiftDown = 1;
  double ShiftLeft = 0.5;
  double ShiftRight = 0.5;
  double CenterLensX = 0;
  double CenterLensY = 0;
  bool FrameEnabled = false;
  double FrameWidth = 0.36;
  double FrameHeight = 0.24;
  double FrameDepth = 0.06;
  double FrameTubeDiameter = 0.03;

  friend bool operator==(const CustomProjectorFields&, const CustomProjectorFields&) = default;
};

inline constexpr CustomProjectorFields kNewCustomProjector;

struct CustomProjectorPreset {
  std::string Name = "Custom Projector";
  double BodyWidth = kNewCustomProjector.BodyWidth;
  double BodyHeight = kNewCustomProjector.BodyHeight;
  double BodyDepth = kNewCustomProjector.BodyDepth;
  double OffsetX = kNewCustomProjector.LensOffsetX;
  double OffsetY = kNewCustomProjector.LensOffsetY;
  LensShape LensType = kLensStraight;
  double Diameter = kNewCustomProjector.LensDiameter;
  double L1 = kNewCustomProjector.LensL1;
  double L2 = kNewCustomProjector.LensL2;
  double L3 = kNewCustomProjector.LensL3;
  double RotationDeg = kNewCustomProjector.LensRotationDeg;
  std::int32_t MatrixWidth = kNewCustomProjector.MatrixH;
  std::int32_t MatrixHeight = kNewCustomProjector.MatrixV;
  double Lumens = kNewCustomProjector.Lumens;
  double ShiftUp = 0.25;  // preset shifts are half the travel in CustomProjectorFields
  double ShiftDown = 0.25;
  double ShiftLeft = 0.25;
  double ShiftRight = 0.25;
  double ThrowRatioMin = kNewCustomProjector.ThrowRatioMin;
  double ThrowRatioMax = kNewCustomProjector.ThrowRatioMax;
  double OpticalCentreX = kNewCustomProjector.CenterLensX;
  double OpticalCentreY = kNewCustomProjector.CenterLensY;
  bool FrameEnabled = kNewCustomProjector.FrameEnabled;
  double FrameWidth = 0.96;
  double FrameHeight = 0.48;
  double FrameDepth = 1.32;
  double FrameTubeDiameter = kNewCustomProjector.FrameTubeDiameter;

  friend bool operator==(const CustomProjectorPreset&, const CustomProjectorPreset&) = default;
};

// Parses a preset's JSON text. If it is invalid, returns false with a message in `error` and leaves
// `preset` unchanged.
[[nodiscard]] bool ReadCustomProjectorPreset(std::string_view text, CustomProjectorPreset& preset,
                                             std::string* error = nullptr);

// Serialises `preset` to JSON without validating it.
std::string WriteCustomProjectorPreset(const CustomProjectorPreset& preset);

CustomProjectorFields CustomProjectorFieldsFromPreset(const CustomProjectorPreset& preset);

// Values below their range are raised to it or replaced by defaults.
CustomProjectorPreset CustomProjectorPresetFromFields(const CustomProjectorFields& fields,
                                                      std::string_view name);

}  // namespace kavel
