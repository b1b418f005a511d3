/*
 * Limits lens shifts to their zone, and rounds and converts them for display through a shared
 * snapping rule.
 */
#include "engine/placement/lens_shift.h"

#include <cmath>

namespace kavel {
namespace {

constexpr double kShiftStep = 5e-5;  // 0.01 % of half a picture

// Stored limits may be reversed; `low` then wins.
double ClampLowFirst(double x, double low, double high) {
  if (x < low) return low;
  return x > high ? high : x;
}

double ShareOfLimit(double component, double limit) {
  return limit > 1e-12 ? std::fabs(component) / limit : 0;
}

}  // namespace

double AsFraction(double x) {
  if (!(x > 0)) return 0;
  return x > 10 ? x / 100 : x;
}

Point2 HoldCustomShiftInZone(const ShiftTravel& travel, Point2 shift) {
  const double h = ClampShiftComponent(travel, ShiftAxis::kHorizontal, shift.x);
  const double v = ClampShiftComponent(travel, ShiftAxis::kVertical, shift.y);
  const double reach = ShareOfLimit(h, h >= 0 ? travel.right : travel.left) +
                       ShareOfLimit(v, v >= 0 ? travel.up : travel.down);
  // Limits of 0.5 and a shift of (0.4, 0.4) add up to 1.6, which scales it to (0.25, 0.25),
  // keeping its direction. The tolerance leaves shifts on the edge unchanged despite rounding.
  if (reach > 1.000000001) return {h / reach, v / reach};
  return {h, v};
}

double ClampShiftComponent(const ShiftTravel& travel, ShiftAxis axis, double x) {
  return axis == ShiftAxis::kHorizontal ? ClampLowFirst(x, -travel.left, travel.right)
                                        : ClampLowFirst(x, -travel.down, travel.up);
}

double SnapToMultiple(double a, double step) {
  if (!(step > 1e-12 && std::isfinite(step))) return a;
  const double q = a / step;
  // The quotient 2.996 becomes 3, while 2.99 becomes 2; negative ones mirror this.
  return step * (q >= 0 ? std::floor(q + 0.005) : std::ceil(q - 0.005));
}

Point2 SnapShiftPairToDisplayPrecision(Point2 shift, double aspect) {
  // The vertical step carries the aspect because `y` is in widths and half a picture's height is
  // aspect / 2 of them.
  return {SnapToMultiple(shift.x, kShiftStep),
          SnapToMultiple(shift.y, aspect > 1e-6 ? aspect * kShiftStep : kShiftStep)};
}

double ShiftHalfHeightFactor(ShiftAxis axis, double matrix_w, double matrix_h) {
  if (axis == ShiftAxis::kHorizontal) return 2;
  return matrix_w > 0 && matrix_h > 0 ? 2 * matrix_w / matrix_h : 1;
}

double ShiftToHalfHeightPercent(ShiftAxis axis, double matrix_w, double matrix_h, double x) {
  return SnapToMultiple(x * ShiftHalfHeightFactor(axis, matrix_w, matrix_h), 1e-4) * 100;
}

Point2 ShiftAfterRigMove(Point2 shift, Point2 move, double width) {
  if (!(width > 0)) return shift;
  // A lens moved up carries the picture up, so `y` falls to compensate.
  return {shift.x + move.x / width, shift.y - move.y / width};
}

}  // namespace kavel
