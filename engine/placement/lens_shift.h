// Lens shift: a custom lens's range, and conversions for display. A shift pair is a Point2 in image
// widths: x = 1 moves the picture one width to the right, y = 1 one width up. Plain values;
// thread-safe.
#pragma once

#include "engine/math/vector3d.h"

namespace kavel {

enum class ShiftAxis { kHorizontal, kVertical };

// How far a custom lens can move the picture, in image widths.
struct ShiftTravel {
  double up = 0;
  double down = 0;
  double left = 0;
  double right = 0;
  double aspect = 1;  // image height / width
};

// Converts a typed value to a non-negative fraction; values above 10 are percentages.
double AsFraction(double x);

// Clamps the shift to the diamond whose corners are the limits in the four directions.
Point2 HoldCustomShiftInZone(const ShiftTravel& travel, Point2 shift);
// Clamps one component to the two limits of its axis.
double ClampShiftComponent(const ShiftTravel& travel, ShiftAxis axis, double x);

// Rounds `a` towards zero to a multiple of `step`, except that a value within 0.5 % of a step of
// the next multiple snaps to it. Returns `a` if there is no step.
double SnapToMultiple(double a, double step);
// Quantises the shift to the displayed precision, 0.01 % of half a picture, so that it survives
// being shown and typed back in.
Point2 SnapShiftPairToDisplayPrecision(Point2 shift, double aspect);

// Returns the factor from a stored component to the displayed one, where 1 is half a picture.
double ShiftHalfHeightFactor(ShiftAxis axis, double matrix_w, double matrix_h);
// Returns the displayed component in percent, cut to two decimals as by SnapToMultiple.
double ShiftToHalfHeightPercent(ShiftAxis axis, double matrix_w, double matrix_h, double x);

// Returns the shift that keeps the picture in place when the lens moves by `move`: x towards the
// picture's left, y up, in the unit of the picture's `width`. Without a width, the shift is
// unchanged.
Point2 ShiftAfterRigMove(Point2 shift, Point2 move, double width);

}  // namespace kavel
