/*
 * Brings a wished lens shift back to one at which the whole footprint fits the region. A plain fit
 * test comes first where it can spare a search. In a convex region the searches follow straight
 * paths from a fitting shift, since the fitting part of such a path has no gaps; other regions use
 * the general searches of shift_search.h. Rounding to the displayed precision is the last step.
 */
#include "engine/placement/shift_limits.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "engine/placement/shift_search.h"
#include "engine/placement/stack_fit.h"

namespace kavel {
namespace {

// Shifts that differ by no more than this count as equal, so rounding in a search is not taken for
// a move.
constexpr double kSameShift = 1e-9;

Point2 Snapped(const ShiftRegion& region, bool snap, Point2 shift) {
  return snap ? SnapShiftPairToDisplayPrecision(shift, region.aspect) : shift;
}

// Searches by way of a shift whose other component is 0. In a convex region, the fitting part of
// such a path is contiguous.
std::optional<Point2> LimitThroughAxis(const ShiftRegion& region, const Footprint& footprint,
                                       ShiftAxis edited, Point2 shift, double target) {
  const double old = ShiftComponent(edited, shift);
  const double other = ShiftComponent(OtherAxis(edited), shift);
  const auto fits = [&](double value, double beside) {
    return FootprintFitsRegion(region, footprint, ShiftPair(edited, value, beside));
  };
  // The target can be reached with the other component at 0, so the edited one gets its full value
  // and the other keeps as much as fits. Going from (0.1, 0.4) to a target of 0.5, this starts at
  // (0.5, 0) and raises the second component towards 0.4.
  if (fits(target, 0)) {
    const double share =
        BisectShare(22, [&](double s) { return fits(target, Between(0, other, s)); });
    return ShiftPair(edited, target, Between(0, other, share));
  }
  // The target is out of reach even then. The other component is given up entirely, and the edited
  // one goes from its old value towards the target as far as it fits.
  if (fits(old, 0)) {
    const double share =
        BisectShare(22, [&](double s) { return fits(Between(old, target, s), 0); });
    return ShiftPair(edited, Between(old, target, share), 0);
  }
  // Neither path has a fitting start, so the caller turns to ApproachShiftAlongAxis.
  return std::nullopt;
}

// Rounds `clamped` to the displayed precision, unless the rounded shift would not fit.
Point2 SnappedWithinReach(const ShiftRegion& region, const Footprint& footprint, Point2 clamped) {
  const Point2 snapped = SnapShiftPairToDisplayPrecision(clamped, region.aspect);
  if (FootprintFitsRegion(region, footprint, snapped)) return snapped;
  if (RegionIsConvex(region)) return clamped;
  // Outside convex regions a failed fit test is checked with the search: if it leaves the rounded
  // shift in place, that shift lies on the limit and is kept.
  const std::optional<Point2> moved = MoveShiftIntoRegion(region, footprint, snapped);
  const bool on_limit = moved && std::fabs(moved->x - snapped.x) <= kSameShift &&
                        std::fabs(moved->y - snapped.y) <= kSameShift;
  return on_limit ? snapped : clamped;
}

// `inner` is a fitting shift, if one is known. In a convex region the result lies on the line from
// there to `shift`, so it need not be the nearest fitting one.
std::optional<Point2> ClampedShift(const ShiftRegion& region, const Footprint& footprint,
                                   std::optional<Point2> inner, Point2 shift) {
  std::optional<Point2> clamped;
  // In a region that is not convex, the line from `inner` could leave the region and enter it
  // again, so the search starts from `shift` itself.
  if (!RegionIsConvex(region)) {
    clamped = MoveShiftIntoRegion(region, footprint, shift);
  } else if (inner) {
    clamped = FitFootprintOnSegment(region, footprint, *inner, shift);
  }
  if (!clamped) return std::nullopt;
  return SnappedWithinReach(region, footprint, *clamped);
}

// Returns true if `value` changed, including when it was NaN.
bool Replace(double& value, double by) {
  if (std::fabs(value - by) <= kSameShift) return false;
  value = by;
  return true;
}

}  // namespace

bool CanShiftAlong(const ShiftRegion& region, ShiftAxis axis) {
  constexpr double kLeastTravel = 1e-3;  // outlines are drawn a little larger than the lens reaches
  if (!RegionHasArea(region)) return true;
  const FeasibleBox box = FeasibleShiftBox(region, PictureFootprint(region, {}, kLeastTravel));
  const Point2 size = {box.x_to - box.x_from, box.y_to - box.y_from};
  // The bound is three times the tolerance given to the footprint, so a box that consists only of
  // that slack at both ends, 0.002, does not count as travel. Without a valid box the axis stays
  // available.
  return !box.valid || ShiftComponent(axis, size) > 3 * kLeastTravel;
}

Point2 FindShiftLimitAlongAxis(const ShiftRegion& region, std::span<const Point2> offsets,
                               bool snap, ShiftAxis edited, Point2 shift, double target) {
  // An infinite or NaN target leaves the shift as it was, without rounding.
  if (!std::isfinite(target)) return shift;
  const double other = ShiftComponent(OtherAxis(edited), shift);
  const Point2 wished = ShiftPair(edited, target, other);
  if (!RegionHasArea(region)) return wished;

  const Footprint footprint = PictureFootprint(region, offsets);
  std::optional<Point2> limit;
  if (FootprintFitsRegion(region, footprint, wished)) {
    limit = wished;
  } else if (RegionIsConvex(region)) {
    limit = LimitThroughAxis(region, footprint, edited, shift, target);
  }
  // Reached when the region is not convex or both paths through the axis failed. If this finds
  // nothing either, the old shift stays.
  if (!limit) limit = ApproachShiftAlongAxis(region, footprint, edited, target, other);
  return Snapped(region, snap, limit.value_or(shift));
}

Point2 ClampShiftPairToRegion(const ShiftRegion& region, std::span<const Point2> offsets, bool snap,
                              Point2 shift, Point2 fallback) {
  if (!RegionHasArea(region)) return shift;
  const Footprint footprint = PictureFootprint(region, offsets);
  // The fallback is rounded as well when `snap` is set.
  return Snapped(region, snap, MoveShiftIntoRegion(region, footprint, shift).value_or(fallback));
}

ShiftClampResult ClampStackShiftToRegion(const StackGrid& grid, const ShiftRegion& region,
                                         bool is_custom, Point2 shift, double scale) {
  ShiftClampResult result{.h = shift.x, .v = shift.y};
  if (!RegionHasArea(region)) return result;
  const bool tiled = TilingEnabled(grid);
  const std::vector<Point2> offsets = TileOffsets(grid, scale);
  // These cases return the shift unchanged and report that the rig fits.
  if (tiled ? offsets.empty() : is_custom) return result;

  const Footprint footprint = PictureFootprint(region, offsets);
  const bool fits = FootprintFitsRegion(region, footprint, shift);
  if (fits && !tiled) return result;  // the usual case, which needs no search
  // Serves two purposes: it shows whether the units have any common shift, and it is the fitting
  // end of the line that ClampedShift follows. A rig therefore needs it even if its present shift
  // fits.
  const std::optional<Point2> inner = FindFittingShift(region, footprint);
  result.rig_fits = !tiled || inner.has_value();
  if (fits) return result;
  if (const std::optional<Point2> clamped = ClampedShift(region, footprint, inner, shift)) {
    // Both components are replaced in separate statements; calls joined by || would skip the
    // second once the first had changed.
    const bool moved_h = Replace(result.h, clamped->x);
    const bool moved_v = Replace(result.v, clamped->y);
    result.changed = moved_h || moved_v;
  }
  return result;
}

double RegionTravelRatio(const ShiftRegion& region, std::span<const Point2> offsets,
                         const DragMeasure& drag) {
  constexpr double kLeastTravel = 0.001;
  const double pixels = std::fabs(drag.pixels_per_unit);
  // The negated comparisons also catch NaN, and full gain is the answer whenever the travel cannot
  // be measured.
  if (!RegionHasArea(region) || !(pixels >= 1e-9) || !(drag.threshold > 0)) return 1;
  const Point2 box = FeasibleShiftBoxSize(region, PictureFootprint(region, offsets));
  double travel = std::numeric_limits<double>::infinity();
  for (const double side : {pixels * box.x, pixels * box.y}) {
    // An axis with practically no travel is ignored, so a lens that moves along one axis only is
    // judged by that axis. If neither moves, the travel stays infinite and the gain is 1.
    if (side > kLeastTravel) travel = std::min(travel, side);
  }
  const double ratio = travel / drag.threshold;
  // The square slows short ranges more strongly: 50 pixels of travel with a threshold of 100 give
  // 0.25, unless `least_gain` is higher.
  return ratio >= 1 ? 1 : std::max(ratio * ratio, drag.least_gain);
}

}  // namespace kavel
