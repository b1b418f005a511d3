/*
 * Decides how a stack of projectors can share one picture by turning each unit's place into an
 * offset and testing the combined footprint against the lens's shift region. Some functions search
 * for any common shift, others test one that is given. The pitch and count limits repeat those
 * tests on a changed copy of the grid, while SolveStackUnitShifts works out the shift of each unit
 * separately. A region without area sets no limit.
 */
#include "engine/placement/rig_fit.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/placement/shift_search.h"
#include "engine/placement/stack_fit.h"

namespace kavel {
namespace {

// Tolerance that lets pictures exactly on their lens's limit fit.
constexpr double kOnLimit = 1e-6;

// Returns the largest cross pitch from `least` to the grid's own at which `fits` is true, or the
// grid's own if it is not true for `least`.
template <typename Fits>
double WidestCrossPitch(const StackGrid& grid, double least, const Fits& fits) {
  const double own = grid.cross_pitch;
  // With fewer than two columns the cross pitch has no effect on the fit. The grid's own pitch is
  // tried before `least`, so a rig that already fits needs one test.
  if (grid.units_cross < 2 || least >= own || fits(own) || !fits(least)) return own;
  // Here `fits` holds at `least` and fails at the grid's own pitch, so the limit lies between
  // them.
  return Between(least, own,
                 BisectShare(32, [&](double share) { return fits(Between(least, own, share)); }));
}

bool FitsAtCrossPitch(StackGrid grid, double cross_pitch, const ShiftRegion& region, double scale) {
  grid.cross_pitch = cross_pitch;
  return TiledFootprintFits(grid, region, scale);
}

void HoldInRegion(const ShiftRegion& region, StackUnitShift& unit) {
  const Point2 demanded{unit.shift_h, unit.shift_v};
  const auto reached = MoveShiftIntoRegion(region, PictureFootprint(region), demanded);
  if (!reached) return;
  unit.shift_h = reached->x;
  unit.shift_v = reached->y;
  unit.residual_h = demanded.x - reached->x;
  unit.residual_v = demanded.y - reached->y;
}

StackUnitShift DemandedShift(const StackGrid& grid, std::int32_t row, std::int32_t column,
                             double scale, Point2 shift) {
  const Point2 place = TileOffset(grid, row, column);
  const Point2 demanded = ShiftAfterRigMove(shift, place, scale > 1e-6 ? scale : 0);
  return {.row = row,
          .column = column,
          .x = place.x,
          .y = place.y,
          .shift_h = demanded.x,
          .shift_v = demanded.y};
}

// Returns an upper bound on the count that fits: the outermost units' pictures must be no farther
// apart than the region's `room`, in image widths.
std::int32_t MostThatMayFit(std::int32_t count, double pitch, double room) {
  // A count of n spans n - 1 pitches, which accounts for one of the 2; the other is slack. Room
  // 0.5 and pitch 0.2 give 2 + 2 = 4, although three units span 0.4 and four span 0.6. The
  // caller's tests remove the excess.
  const double most = std::floor(room / std::fabs(pitch)) + 2;
  // Comparing as double before the cast keeps a huge quotient, or the infinity or NaN of a zero
  // pitch, from being converted; `count` then stands.
  return most < count ? std::max(1, static_cast<std::int32_t>(most)) : count;
}

}  // namespace

// Accepts any common shift, wherever it lies, unlike StackFitsRegion, which tests the one that
// follows from a placement.
bool TiledFootprintFits(const StackGrid& grid, const ShiftRegion& region, double scale) {
  if (!RegionHasArea(region)) return true;
  const std::vector<Point2> offsets = TileOffsets(grid, scale);
  return offsets.empty() || FindFittingShift(region, PictureFootprint(region, offsets));
}

double MaxCrossPitchThatFits(const StackGrid& grid, const ShiftRegion& region, double least,
                             double scale) {
  return WidestCrossPitch(
      grid, least, [&](double pitch) { return FitsAtCrossPitch(grid, pitch, region, scale); });
}

// A pitch that would fit only at another shift is rejected here, whereas MaxCrossPitchThatFits may
// use a different common shift for each pitch it tries.
double MaxCrossPitchAtShift(const StackGrid& grid, const ShiftRegion& region, double least,
                            double scale, Point2 shift) {
  if (!RegionHasArea(region)) return grid.cross_pitch;
  StackGrid tried = grid;
  return WidestCrossPitch(grid, least, [&](double pitch) {
    tried.cross_pitch = pitch;
    const std::vector<Point2> offsets = TileOffsets(tried, scale);
    return FootprintFitsRegion(region, PictureFootprint(region, offsets), shift);
  });
}

std::vector<StackUnitShift> SolveStackUnitShifts(const StackGrid& grid, const ShiftRegion& region,
                                                 bool rig_fits, double scale, Point2 shift,
                                                 std::size_t most) {
  if (!TilingEnabled(grid)) return {{.shift_h = shift.x, .shift_v = shift.y}};
  // If the rig fits, or there is no region, the demanded shifts are reported as they are, with
  // residuals of 0.
  const bool hold = !rig_fits && RegionHasArea(region);
  std::vector<StackUnitShift> units;
  for (std::int32_t row = 0; row < grid.units; ++row) {
    for (std::int32_t column = 0; column < grid.units_cross; ++column) {
      if (units.size() == most) return units;
      units.push_back(DemandedShift(grid, row, column, scale, shift));
      if (hold) HoldInRegion(region, units.back());
    }
  }
  return units;
}

bool UnitHasResidual(const StackUnitShift& unit) {
  return std::fabs(unit.residual_h) > 1e-9 || std::fabs(unit.residual_v) > 1e-9;
}

double StackUnitMissDistance(const StackUnitShift& unit, double width) {
  // Residuals of 0.03 and 0.04 at a width of 2 give 0.05 * 2 = 0.1. A negative width counts as 0.
  return std::hypot(unit.residual_h, unit.residual_v) * std::max(0.0, width);
}

GapLimitResult LimitStackRowPitchToRegion(const StackGrid& grid, const ShiftRegion& region,
                                          const StackGap& stored, double scale) {
  constexpr double kSamePitch = 1e-8;
  constexpr double kReleaseMargin = 0.002;
  GapLimitResult result{.gap = stored.gap};
  const double least = stored.cross_pitch_min_m;
  const bool has_gap = TilingEnabled(grid) && grid.units_cross >= 2 && RegionHasArea(region) &&
                       grid.cross_pitch > least + kSamePitch;
  // Without a gap to limit, the stored gap is returned and any earlier hold ends.
  if (!has_gap) return result;

  // This is also the grid's own pitch if not even `least` fits, so such a rig gets no smaller gap.
  const double widest = MaxCrossPitchThatFits(grid, region, least, scale);
  if (widest < grid.cross_pitch - kSamePitch) {
    // Rounds down, because rounding up could exceed the limit: a widest pitch of 0.5234 over a
    // least of 0.5 allows 0.023.
    const double allowed = std::max(0.0, std::floor((widest - least) * 1000) / 1000);
    result.held = true;
    result.changed = !(std::fabs(allowed - stored.gap) <= 1e-11);
    if (result.changed) result.gap = allowed;
  } else if (stored.held) {
    // A gap that was just reduced fits by definition. Without the 2 mm margin, the next call would
    // release the hold at once.
    result.held = !FitsAtCrossPitch(grid, grid.cross_pitch + kReleaseMargin, region, scale);
  }
  return result;
}

bool StackFitsRegion(const StackGrid& grid, const ShiftRegion& region, double scale,
                     const RigPlacement& placement) {
  if (!TilingEnabled(grid) || !RegionHasArea(region)) return true;
  const Point2 centre = StackOriginFromAnchor(grid);
  // The placement's shift is measured from its origin, so it is first carried over to the stack's
  // centre, from which the tile offsets count.
  const Point2 shift = ShiftAfterRigMove(
      placement.shift, {-placement.origin.x, centre.y - placement.origin.y}, scale);
  const std::vector<Point2> offsets = TileOffsets(grid, scale);
  return FootprintFitsRegion(region, PictureFootprint(region, offsets, kOnLimit), shift);
}

std::int32_t ReduceStackToFit(const StackGrid& grid, StackCount reduced, const ShiftRegion& region,
                              double scale, const RigPlacement& placement) {
  constexpr std::int32_t kMostTests = 10000;
  StackGrid tried = grid;
  const bool piled = reduced == StackCount::kUnits;
  // Refers into `tried`, so each change of the count below also changes the grid that is tested.
  std::int32_t& count = piled ? tried.units : tried.units_cross;
  if (count < 2 || StackFitsRegion(tried, region, scale, placement)) return count;

  // The room a single picture has bounds the count, which spares testing values that cannot fit.
  // It is in image widths, hence the division of the pitches by `scale`.
  const Point2 room = FeasibleShiftBoxSize(region, PictureFootprint(region, {}, kOnLimit));
  count = piled ? MostThatMayFit(count, grid.pitch / scale, room.y)
                : MostThatMayFit(count, grid.cross_pitch / scale, room.x);
  // The count is only this large if the pitch is almost zero.
  const std::int32_t step = 1 + count / kMostTests;
  while (count >= 2 && !StackFitsRegion(tried, region, scale, placement)) {
    // A count of 1 ends the loop untested, so 1 is returned even if a single unit does not fit.
    count = std::max(1, count - step);
  }
  return count;
}

std::vector<Polygon> RigShiftLimitOutlines(const ShiftRegion& region,
                                           std::span<const Point2> deltas) {
  if (!RegionHasArea(region) || deltas.empty()) return {};
  const Polygon common = ShiftRegionIntersection(region, deltas);
  if (!common.empty()) return {common};
  std::vector<Polygon> outlines;
  // A convex region whose moved copies have no common part yields no outline at all.
  if (RegionIsConvex(region)) return outlines;
  for (const Point2 delta : deltas) {
    // A unit with an extra shift of 0.1 reaches a limit of 0.5 when the common shift is 0.4, so
    // its outline moves against its delta.
    outlines.push_back(TranslatedPolygon(region.polygon, {-delta.x, -delta.y}));
  }
  return outlines;
}

}  // namespace kavel
