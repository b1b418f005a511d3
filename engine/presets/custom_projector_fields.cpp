// Converts between a custom projector's preset and the fields of a projector object.
#include <algorithm>

#include "engine/math/finite.h"
#include "engine/placement/lens_shift.h"
#include "engine/presets/custom_projector.h"
#include "engine/presets/procedural_preset.h"

namespace kavel {
namespace {

// NaN fails the comparison as well, so it yields `usual` just as zero and negative values do.
double AboveZeroOr(double value, double usual) {
  return value > 0 ? value : usual;
}

}  // namespace

// Copies the preset as it stands, without checks. The four shifts change scale: a preset shift of
// 0.25 becomes a field value of 0.5, and CustomProjectorPresetFromFields halves it again.
CustomProjectorFields CustomProjectorFieldsFromPreset(const CustomProjectorPreset& preset) {
  return {.BodyWidth = preset.BodyWidth,
          .BodyHeight = preset.BodyHeight,
          .BodyDepth = preset.BodyDepth,
          .LensOffsetX = preset.OffsetX,
          .LensOffsetY = preset.OffsetY,
          .LensType = preset.LensType,
          .LensDiameter = preset.Diameter,
          .LensL1 = preset.L1,
          .LensL2 = preset.L2,
          .LensL3 = preset.L3,
          .LensRotationDeg = preset.RotationDeg,
          .MatrixH = preset.MatrixWidth,
          .MatrixV = preset.MatrixHeight,
          .Lumens = preset.Lumens,
          .ThrowRatioMin = preset.ThrowRatioMin,
          .ThrowRatioMax = preset.ThrowRatioMax,
          .ShiftUp = 2 * preset.ShiftUp,
          .ShiftDown = 2 * preset.ShiftDown,
          .ShiftLeft = 2 * preset.ShiftLeft,
          .ShiftRight = 2 * preset.ShiftRight,
          .CenterLensX = preset.OpticalCentreX,
          .CenterLensY = preset.OpticalCentreY,
          .FrameEnabled = preset.FrameEnabled,
          .FrameWidth = preset.FrameWidth,
          .FrameHeight = preset.FrameHeight,
          .FrameDepth = preset.FrameDepth,
          .FrameTubeDiameter = preset.FrameTubeDiameter};
}

CustomProjectorPreset CustomProjectorPresetFromFields(const CustomProjectorFields& fields,
                                                      std::string_view name) {
  // An untouched preset, kept as the source of default sizes while `preset` is being filled in.
  const CustomProjectorPreset usual;
  CustomProjectorPreset preset;
  preset.Name = name;
  preset.BodyWidth = AboveZeroOr(fields.BodyWidth, usual.BodyWidth);
  preset.BodyHeight = AboveZeroOr(fields.BodyHeight, usual.BodyHeight);
  preset.BodyDepth = AboveZeroOr(fields.BodyDepth, usual.BodyDepth);
  preset.OffsetX = fields.LensOffsetX;
  preset.OffsetY = fields.LensOffsetY;

  // A lens type other than the two bent ones becomes straight, so the cast below is reached only
  // with a known LensShape value.
  const bool bent = fields.LensType == kLensBent90 || fields.LensType == kLensBent180;
  preset.LensType = bent ? LensShape{fields.LensType} : kLensStraight;
  preset.Diameter = AboveZeroOr(fields.LensDiameter, usual.Diameter);
  // The barrel lengths fall back to 0 and not to the preset's defaults, because a length of 0 is
  // valid and has to survive the conversion.
  preset.L1 = AboveZeroOr(fields.LensL1, 0);
  preset.L2 = AboveZeroOr(fields.LensL2, 0);
  preset.L3 = AboveZeroOr(fields.LensL3, 0);
  preset.RotationDeg = fields.LensRotationDeg;

  // A matrix has at least one pixel each way, so 0 or -5 becomes 1.
  preset.MatrixWidth = std::max(1, fields.MatrixH);
  preset.MatrixHeight = std::max(1, fields.MatrixV);
  preset.Lumens = AboveZeroOr(fields.Lumens, 0);
  // Undoes the doubling in CustomProjectorFieldsFromPreset. The two factors have to change
  // together, or shifts would grow or shrink with each round trip.
  preset.ShiftUp = AsFraction(fields.ShiftUp) * 0.5;
  preset.ShiftDown = AsFraction(fields.ShiftDown) * 0.5;
  preset.ShiftLeft = AsFraction(fields.ShiftLeft) * 0.5;
  preset.ShiftRight = AsFraction(fields.ShiftRight) * 0.5;
  preset.ThrowRatioMin = AboveZeroOr(fields.ThrowRatioMin, usual.ThrowRatioMin);
  // Keeps the range in order, which the preset reader insists on: a minimum of 1.5 with a maximum
  // of 1.2 gives 1.5 for both. The minimum must be settled first, and it must stay the first
  // argument, because std::max returns that one when the other is NaN.
  preset.ThrowRatioMax = std::max(preset.ThrowRatioMin, fields.ThrowRatioMax);
  preset.OpticalCentreX = FiniteOrZero(fields.CenterLensX);
  preset.OpticalCentreY = FiniteOrZero(fields.CenterLensY);

  preset.FrameEnabled = fields.FrameEnabled;
  // Missing frame sizes are derived from the body sizes settled above, not from the raw fields, so
  // this has to come after them. A body 0.5 wide gives a frame 0.6 wide. The sizes are filled in
  // even if the frame is disabled.
  preset.FrameWidth = AboveZeroOr(fields.FrameWidth, 1.2 * preset.BodyWidth);
  preset.FrameHeight = AboveZeroOr(fields.FrameHeight, 1.2 * preset.BodyHeight);
  preset.FrameDepth = AboveZeroOr(fields.FrameDepth, 1.2 * preset.BodyDepth);
  preset.FrameTubeDiameter = AboveZeroOr(fields.FrameTubeDiameter, usual.FrameTubeDiameter);
  return preset;
}

}  // namespace kavel
