// Moves a wished lens shift to one at which every picture of a rig fits its region. Shifts are in
// image widths. Pure functions; safe on any thread.
#pragma once

#include <optional>
#include <span>

#include "engine/placement/stack_fit.h"

namespace kavel {

// A fitting shift near `target`, `target` itself when it fits; in a convex region the nearest one.
// Nothing when no shift fits.
std::optional<Point2> MoveShiftIntoRegion(const ShiftRegion& region, const Footprint& footprint,
                                          Point2 target);

// The value nearest to `target` that the component `edited` reaches from `start`, which fits
// beside `other`; `target` itself when it fits.
double BisectAxisTowardTarget(const ShiftRegion& region, const Footprint& footprint,
                              ShiftAxis edited, double target, double start, double other);

// The fitting shift whose component `edited` comes as near to `target` as possible, and whose
// other component then stays as near to `other` as possible. Nothing when no shift fits.
std::optional<Point2> ApproachShiftAlongAxis(const ShiftRegion& region, const Footprint& footprint,
                                             ShiftAxis edited, double target, double other);

// The shifts that stay inside a convex region from each of `deltas`, whatever the picture's size;
// the region itself without deltas. May be empty.
Polygon ShiftRegionIntersection(const ShiftRegion& region, std::span<const Point2> deltas);

// A shift pair by its edited and its other component, and back.
Point2 ShiftPair(ShiftAxis edited, double value, double other);
double ShiftComponent(ShiftAxis axis, Point2 shift);
ShiftAxis OtherAxis(ShiftAxis axis);

}  // namespace kavel
