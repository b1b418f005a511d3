// Determines whether the lenses of a stacked rig can converge all pictures, the shift that each
// unit needs, and how large the rig may be. Shifts are in image widths; rig lengths and `scale`,
// the picture's width, share one unit. Pure functions; thread-safe.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/placement/polygon.h"
#include "engine/placement/shift_region.h"
#include "engine/placement/stack_rig.h"

namespace kavel {

// Also true if there is nothing to test: no region, or a single unit.
bool TiledFootprintFits(const StackGrid& grid, const ShiftRegion& region, double scale);

// Returns the largest cross pitch between `least` and the grid's own at which the rig fits, or the
// grid's own if no smaller one fits.
double MaxCrossPitchThatFits(const StackGrid& grid, const ShiftRegion& region, double least,
                             double scale);

// The same for a picture that stays where it is: at a lens shift of `shift`.
double MaxCrossPitchAtShift(const StackGrid& grid, const ShiftRegion& region, double least,
                            double scale, Point2 shift);

struct StackUnitShift {
  std::int32_t row = 0;     // 0 at the bottom
  std::int32_t column = 0;  // 0 on the picture's right
  double x = 0;             // from the rig's centre; x towards the picture's left, y up
  double y = 0;
  double shift_h = 0;  // the lens shift applied
  double shift_v = 0;
  double residual_h = 0;  // the part of the required shift beyond the lens's reach
  double residual_v = 0;
};

// Units beyond this count are not listed.
inline constexpr std::size_t kMostUnitShifts = 4096;

// Returns one record per unit, row by row, using the stored counts; a single record if tiling is
// off. Shifts are clamped to the region unless `rig_fits` is set. Stops after `most` records.
std::vector<StackUnitShift> SolveStackUnitShifts(const StackGrid& grid, const ShiftRegion& region,
                                                 bool rig_fits, double scale, Point2 shift,
                                                 std::size_t most = kMostUnitShifts);

bool UnitHasResidual(const StackUnitShift& unit);
// Returns the distance between a unit's picture and the common picture, in the unit of `width`.
double StackUnitMissDistance(const StackUnitShift& unit, double width);

// The gap between side-by-side units, in metres.
struct StackGap {
  double cross_pitch_min_m = 0;  // the cross pitch without a gap
  double gap = 0;
  bool held = false;  // limited by the lens's shift range
};

struct GapLimitResult {
  bool held = false;
  bool changed = false;
  double gap = 0;
};

// Reduces the gap, in whole millimetres, to what the lenses can compensate, and releases the limit
// once there is room for 2 mm more. The grid and `scale` are in metres.
GapLimitResult LimitStackRowPitchToRegion(const StackGrid& grid, const ShiftRegion& region,
                                          const StackGap& stored, double scale);

// A rig's placement: its picture's shift, and the point that the shift is measured from, relative
// to the bottom unit.
struct RigPlacement {
  Point2 shift;
  Point2 origin;
};

// Returns true if every unit can reach the common picture from its position.
bool StackFitsRegion(const StackGrid& grid, const ShiftRegion& region, double scale,
                     const RigPlacement& placement);

enum class StackCount { kUnits, kUnitsCross };

// Returns the largest value of one count, from the grid's own down to 1, at which the rig fits.
std::int32_t ReduceStackToFit(const StackGrid& grid, StackCount reduced, const ShiftRegion& region,
                              double scale, const RigPlacement& placement);

// Returns the shift limits to draw for a rig whose units need the extra shifts `deltas`: their
// intersection for a convex region, otherwise one outline per unit.
std::vector<Polygon> RigShiftLimitOutlines(const ShiftRegion& region,
                                           std::span<const Point2> deltas);

}  // namespace kavel
