// Lens shifts. A shift pair is a Point2 in image widths: x = 1 moves the picture one width to the
// right, y = 1 one width up. How far a custom lens reaches, and how a shift is shown. Plain
// values; safe on any thread.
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

// A typed share: above 10 it is a percentage. Nothing below 0 comes out.
double AsFraction(double x);

// The shift held inside the diamond whose corners are the limits of the four directions.
Point2 HoldCustomShiftInZone(const ShiftTravel& travel, Point2 shift);
// One component held between its own two limits.
double ClampShiftComponent(const ShiftTravel& travel, ShiftAxis axis, double x);

// The multiple of `step` next to `a` towards zero; what misses the next multiple by less than
// 0.5 % of a step reaches it. `a` itself without a step.
double SnapToMultiple(double a, double step);
// The shift that stays the same when it is shown, typed and read back: 0.01 % of half a picture.
Point2 SnapShiftPairToDisplayPrecision(Point2 shift, double aspect);

// What turns a stored component into the shown one, of which 1 is half a picture.
double ShiftHalfHeightFactor(ShiftAxis axis, double matrix_w, double matrix_h);
// The shown component in per cent, with two decimals.
double ShiftToHalfHeightPercent(ShiftAxis axis, double matrix_w, double matrix_h, double x);

// The shift that leaves the picture where it is when the rig moves. `move` and the picture's
// `width` are lengths of one unit; without a width the shift stays.
Point2 ShiftAfterRigMove(Point2 shift, Point2 move, double width);

}  // namespace kavel
