// Moves a requested lens shift to one at which every picture of a rig fits its region. Shifts are
// in image widths. Pure functions; thread-safe.
#pragma once

#include <optional>
#include <span>

#include "engine/placement/stack_fit.h"

namespace kavel {

// Returns `target` if it fits, else a nearby fitting shift (the nearest, in a convex region), or
// nullopt if no shift fits.
std::optional<Point2> MoveShiftIntoRegion(const ShiftRegion& region, const Footprint& footprint,
                                          Point2 target);

// Moves the `edited` component from `start` towards `target` as far as it fits, keeping the other
// component at `other`. The starting pair must fit. Returns `target` if that fits.
double BisectAxisTowardTarget(const ShiftRegion& region, const Footprint& footprint,
                              ShiftAxis edited, double target, double start, double other);

// Returns the fitting shift whose `edited` component is nearest to `target` and, among those, whose
// other component is nearest to `other`. Returns nullopt if no shift fits.
std::optional<Point2> ApproachShiftAlongAxis(const ShiftRegion& region, const Footprint& footprint,
                                             ShiftAxis edited, double target, double other);

// Returns the shifts that stay inside a convex region when offset by each of `deltas`, ignoring the
// picture's size; the region itself if there are no deltas. May be empty.
Polygon ShiftRegionIntersection(const ShiftRegion& region, std::span<const Point2> deltas);

// Convert between a shift pair and its edited and other components.
Point2 ShiftPair(ShiftAxis edited, double value, double other);
double ShiftComponent(ShiftAxis axis, Point2 shift);
ShiftAxis OtherAxis(ShiftAxis axis);

}  // namespace kavel
