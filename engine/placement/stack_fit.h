// Tests whether a rig's pictures lie inside a lens's shift region, and finds a shift at which they
// do. Shifts are in image widths. Pure functions; thread-safe.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/placement/polygon.h"
#include "engine/placement/shift_region.h"
#include "engine/placement/stack_rig.h"

namespace kavel {

// The shape that must fit inside a region: the picture, plus a copy at each offset (the extra shift
// that a unit needs to reach the common picture). Does not own the offsets.
struct Footprint {
  Point2 half_size;
  std::span<const Point2> offsets;
};

// Returns the footprint of the region's picture, inset by `margin` on every side.
Footprint PictureFootprint(const ShiftRegion& region, std::span<const Point2> offsets = {},
                           double margin = 0);

bool FootprintFitsRegion(const ShiftRegion& region, const Footprint& footprint, Point2 shift,
                         EdgeRule rule = EdgeRule::kStrict);

// Returns the extra shifts of a rig's corner units; empty unless several units are stacked. `scale`
// is the picture's width in the grid's unit.
std::vector<Point2> TileOffsets(const StackGrid& grid, double scale);

// Bisects between 0, where `holds` is true, and 1. Returns the last value at which it was true.
template <typename Holds>
double BisectShare(int halvings, const Holds& holds) {
  double low = 0;
  double high = 1;
  for (int i = 0; i < halvings; ++i) {
    const double middle = (low + high) / 2;
    (holds(middle) ? low : high) = middle;
  }
  return low;
}

// Linear interpolation. Returns `from` when `share` is 0, even if `to` is NaN.
inline double Between(double from, double to, double share) {
  return share == 0 ? from : from + share * (to - from);
}
inline Point2 Between(Point2 from, Point2 to, double share) {
  return {Between(from.x, to.x, share), Between(from.y, to.y, share)};
}

// Returns the fitting point nearest to `to` on the segment from `from`, which must fit.
Point2 FitFootprintOnSegment(const ShiftRegion& region, const Footprint& footprint, Point2 from,
                             Point2 to);

bool RegionIsConvex(const ShiftRegion& region);

// A bounding box of all fitting shifts.
struct FeasibleBox {
  double x_from = 0;
  double x_to = 0;
  double y_from = 0;
  double y_to = 0;
  bool valid = false;
};

FeasibleBox FeasibleShiftBox(const ShiftRegion& region, const Footprint& footprint);
// Returns the size of that box, or (0, 0) if it is empty along either axis.
Point2 FeasibleShiftBoxSize(const ShiftRegion& region, const Footprint& footprint);

inline constexpr int kSamplesPerAxis = 48;

// Samples the cell centres of a 48 x 48 grid over `box` and returns those that fit, row by row from
// the bottom left.
std::vector<Point2> SampleFittingShifts(const FeasibleBox& box, const ShiftRegion& region,
                                        const Footprint& footprint);

// Returns a fitting shift that is as central as possible, or nullopt if none was found.
std::optional<Point2> FindFittingShift(const ShiftRegion& region, const Footprint& footprint);

}  // namespace kavel
