// Limits a typed, dragged or stored lens shift to what the lens can reach. Shifts are in image
// widths. A region without area imposes no limit. Pure functions; thread-safe.
#pragma once

#include <span>

#include "engine/placement/lens_shift.h"
#include "engine/placement/shift_region.h"
#include "engine/placement/stack_rig.h"

namespace kavel {

// Returns false if the lens cannot move the picture along that axis at all.
bool CanShiftAlong(const ShiftRegion& region, ShiftAxis axis);

// Sets one component to `target`. If that does not fit, the other component is adjusted first, then
// the edited one stops at the limit. `snap` rounds the result to the displayed precision.
Point2 FindShiftLimitAlongAxis(const ShiftRegion& region, std::span<const Point2> offsets,
                               bool snap, ShiftAxis edited, Point2 shift, double target);

// Returns the fitting pair nearest to `shift`, or `fallback` if none fits.
Point2 ClampShiftPairToRegion(const ShiftRegion& region, std::span<const Point2> offsets, bool snap,
                              Point2 shift, Point2 fallback);

struct ShiftClampResult {
  double h = 0;
  double v = 0;
  bool changed = false;
  bool rig_fits = true;  // some common shift lets every unit reach the picture
};

// Clamps the stored shift of a projector or rig after its region or layout changed. `scale` is the
// picture's width in the grid's unit. A single custom projector keeps its shift.
ShiftClampResult ClampStackShiftToRegion(const StackGrid& grid, const ShiftRegion& region,
                                         bool is_custom, Point2 shift, double scale);

// Drag scaling: pixels per unit of shift, the travel in pixels below which the drag slows down, and
// the minimum gain.
struct DragMeasure {
  double pixels_per_unit = 0;
  double threshold = 0;
  double least_gain = 0;
};

// Returns the drag gain: 1, or less if the whole shift range spans only a few pixels.
double RegionTravelRatio(const ShiftRegion& region, std::span<const Point2> offsets,
                         const DragMeasure& drag);

}  // namespace kavel
