// What becomes of a lens shift that the user types, drags or has stored, when the lens cannot
// reach it. Shifts are in image widths. A region without area limits nothing. Pure functions; safe
// on any thread.
#pragma once

#include <span>

#include "engine/placement/lens_shift.h"
#include "engine/placement/shift_region.h"
#include "engine/placement/stack_rig.h"

namespace kavel {

// One component was set to `target`: the other one gives way first, then the edited one stops at
// the limit. `snap` rounds the result to what the user sees.
Point2 FindShiftLimitAlongAxis(const ShiftRegion& region, std::span<const Point2> offsets,
                               bool snap, ShiftAxis edited, Point2 shift, double target);

// A whole pair was set: the nearest one that fits, or `fallback` when none does.
Point2 ClampShiftPairToRegion(const ShiftRegion& region, std::span<const Point2> offsets, bool snap,
                              Point2 shift, Point2 fallback);

struct ShiftClampResult {
  double h = 0;
  double v = 0;
  bool changed = false;
  bool rig_fits = true;  // some common shift lets every machine reach the picture
};

// The stored shift of a projector or rig, after its region or layout changed. `scale` is the
// picture's width in the grid's unit. A single custom projector keeps its shift.
ShiftClampResult ClampStackShiftToRegion(const StackGrid& grid, const ShiftRegion& region,
                                         bool is_custom, Point2 shift, double scale);

// How a drag is measured: the pixels that a shift of 1 takes, the travel in pixels below which the
// drag slows down, and the slowest that it gets.
struct DragMeasure {
  double pixels_per_unit = 0;
  double threshold = 0;
  double least_gain = 0;
};

// The gain of a drag: 1, or less when the whole travel of the shift spans only a few pixels.
double RegionTravelRatio(const ShiftRegion& region, std::span<const Point2> offsets,
                         const DragMeasure& drag);

}  // namespace kavel
