// Whether the pictures of a rig lie inside the region that a lens reaches, and a shift at which
// they do. Shifts are in image widths. Pure functions; safe on any thread.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/placement/polygon.h"
#include "engine/placement/shift_region.h"
#include "engine/placement/stack_rig.h"

namespace kavel {

// What has to lie inside a region at a shift: the picture there, and once more at each offset, the
// extra shift that a machine needs to reach the common picture. Does not own the offsets.
struct Footprint {
  Point2 half_size;
  std::span<const Point2> offsets;
};

// The region's own picture, smaller by `margin` on every side.
Footprint PictureFootprint(const ShiftRegion& region, std::span<const Point2> offsets = {},
                           double margin = 0);

bool FootprintFitsRegion(const ShiftRegion& region, const Footprint& footprint, Point2 shift,
                         EdgeRule rule = EdgeRule::kStrict);

// The extra shifts of a rig's corner machines; none unless stacking is on for several machines.
// `scale` is the picture's width in the grid's unit.
std::vector<Point2> TileOffsets(const StackGrid& grid, double scale);

// Halves the way from a state that holds (0) to one that may not (1): the last share that held.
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

// `from` itself for a share of 0, also when `to` is no number.
inline double Between(double from, double to, double share) {
  return share == 0 ? from : from + share * (to - from);
}
inline Point2 Between(Point2 from, Point2 to, double share) {
  return {Between(from.x, to.x, share), Between(from.y, to.y, share)};
}

// The fitting point nearest to `to` on the way there from `from`, which has to fit.
Point2 FitFootprintOnSegment(const ShiftRegion& region, const Footprint& footprint, Point2 from,
                             Point2 to);

bool RegionIsConvex(const ShiftRegion& region);

// Holds every fitting shift.
struct FeasibleBox {
  double x_from = 0;
  double x_to = 0;
  double y_from = 0;
  double y_to = 0;
  bool valid = false;
};

FeasibleBox FeasibleShiftBox(const ShiftRegion& region, const Footprint& footprint);
// Width and height of that box; nothing either way when one of them is empty.
Point2 FeasibleShiftBoxSize(const ShiftRegion& region, const Footprint& footprint);

inline constexpr int kSamplesPerAxis = 48;

// The fitting ones among the centres of 48 x 48 cells of `box`, row by row from the bottom left.
std::vector<Point2> SampleFittingShifts(const FeasibleBox& box, const ShiftRegion& region,
                                        const Footprint& footprint);

// A shift that fits, as central as possible; nothing when none was found.
std::optional<Point2> FindFittingShift(const ShiftRegion& region, const Footprint& footprint);

}  // namespace kavel
