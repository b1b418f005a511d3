// Whether the lenses of a stacked rig can bring all their pictures onto one, what each machine
// needs for that, and how large the rig may grow. Shifts are in image widths; rig lengths and
// `scale`, the picture's width, share one unit. Pure functions; safe on any thread.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/placement/polygon.h"
#include "engine/placement/shift_region.h"
#include "engine/placement/stack_rig.h"

namespace kavel {

// True also when there is nothing to test: no region, or one machine.
bool TiledFootprintFits(const StackGrid& grid, const ShiftRegion& region, double scale);

// The widest cross pitch from `least` up to the grid's own at which the rig fits. The grid's own
// when no narrower one helps.
double MaxCrossPitchThatFits(const StackGrid& grid, const ShiftRegion& region, double least,
                             double scale);

struct StackUnitShift {
  std::int32_t row = 0;     // 0 at the bottom
  std::int32_t column = 0;  // 0 first
  double x = 0;             // the machine's place in the rig
  double y = 0;
  double shift_h = 0;  // the lens shift that it is given
  double shift_v = 0;
  double residual_h = 0;  // what its lens cannot reach
  double residual_v = 0;
};

// A rig with more machines than this lists only its first ones.
inline constexpr std::size_t kMostUnitShifts = 4096;

// One record a machine, row by row, for the counts as they are stored; a single one when tiling is
// off. Machines are held to the region unless `rig_fits` says that all of them reach the picture.
std::vector<StackUnitShift> SolveStackUnitShifts(const StackGrid& grid, const ShiftRegion& region,
                                                 bool rig_fits, double scale, Point2 shift);

bool UnitHasResidual(const StackUnitShift& unit);
// How far from the common picture a machine's own one lands, in the unit of the picture's `width`.
double StackUnitMissDistance(const StackUnitShift& unit, double width);

// The gap between machines side by side, in metres.
struct StackGap {
  double cross_pitch_min_m = 0;  // the cross pitch without a gap
  double gap = 0;
  bool held = false;  // the lens's limit keeps it from growing
};

struct GapLimitResult {
  bool held = false;
  bool changed = false;
  double gap = 0;
};

// Narrows the gap to whole millimetres that the lenses can make up for, and lets go of it once
// there is room for 2 mm more. The grid and `scale` are in metres.
GapLimitResult LimitStackRowPitchToRegion(const StackGrid& grid, const ShiftRegion& region,
                                          const StackGap& stored, double scale);

// Where a rig stands: the shift of its picture and the point of the rig that the shift counts
// from, relative to the bottom machine.
struct RigPlacement {
  Point2 shift;
  Point2 origin;
};

// Whether every machine reaches the picture from where it stands.
bool StackFitsRegion(const StackGrid& grid, const ShiftRegion& region, double scale,
                     const RigPlacement& placement);

enum class StackCount { kUnits, kUnitsCross };

// The largest value of one count, from the grid's own down to 1, at which the rig fits.
std::int32_t ReduceStackToFit(const StackGrid& grid, StackCount reduced, const ShiftRegion& region,
                              double scale, const RigPlacement& placement);

// The limits to draw for a rig whose machines need the extra shifts `deltas`: what all of them
// reach; for a region that is not convex the limit of each.
std::vector<Polygon> RigShiftLimitOutlines(const ShiftRegion& region,
                                           std::span<const Point2> deltas);

}  // namespace kavel
