/*
 * Finds a fitting lens shift near a requested one, either moving both components or giving
 * priority to the edited one. For both, a convex region is clipped to the exact set of fitting
 * shifts; other regions use a separate nearest-shift search and then bisection. For one component,
 * the code samples a grid, slides the best sample towards the target, varies the other component
 * to get closer and finally moves that one back. Bisection relies on a start that already fits, so
 * each stage hands a fitting pair to the next.
 */
#include "engine/placement/shift_search.h"

#include <cmath>
#include <limits>

#include "engine/math/finite.h"
#include "engine/placement/nearest_shift.h"

namespace kavel {
namespace {

constexpr double kNearer = 1e-12;
constexpr double kFinestStep = 1e-9;

// Returns the points p for which p + corner lies in the convex `region` for every corner.
Polygon CommonPositions(const Polygon& region, std::span<const Point2> corners) {
  // A corner c stays inside only if p lies in the region moved by -c, so the answer is the
  // intersection of one moved copy per corner. For x limits of -1 and 1 and corners at -0.5 and
  // 0.5, the copies span -0.5 to 1.5 and -1.5 to 0.5, leaving -0.5 to 0.5. `corners` must not be
  // empty.
  Polygon common = TranslatedPolygon(region, {-corners[0].x, -corners[0].y});
  for (const Point2 corner : corners.subspan(1)) {
    const Polygon moved = TranslatedPolygon(region, {-corner.x, -corner.y});
    for (std::size_t i = 0; i < moved.size() && !common.empty(); ++i) {
      ClipPolygonByEdge(common, moved[i], NextCorner(moved, i));
    }
  }
  if (common.size() < 3) common.clear();
  return common;
}

// Returns the set of all fitting shifts. The region must be convex.
Polygon FittingShifts(const ShiftRegion& region, const Footprint& footprint) {
  const Polygon convex = ConvexCcwPolygon(region.polygon);
  if (convex.empty()) return {};
  std::vector<Point2> corners;
  AppendRectCorners(corners, {0, 0}, footprint.half_size);
  for (const Point2 o : footprint.offsets) AppendRectCorners(corners, o, footprint.half_size);
  return CommonPositions(convex, corners);
}

Point2 NearestOnOutline(const Polygon& polygon, Point2 target) {
  Point2 best = polygon[0];
  double best_distance = std::numeric_limits<double>::infinity();
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Point2 nearest = NearestOnSegment(polygon[i], NextCorner(polygon, i), target);
    const double distance = SquaredDistance(nearest, target);
    if (distance < best_distance) {
      best = nearest;
      best_distance = distance;
    }
  }
  return best;
}

// Returns a point just inside `limit` if that fits, else the nearest one on the way from `inner`.
Point2 StepInside(const ShiftRegion& region, const Footprint& footprint, Point2 limit,
                  Point2 inner) {
  // A footprint at `limit` touches the region's outline, where rounding alone may decide the test,
  // so two tiny steps inwards are tried before bisecting.
  for (const double share : {1e-9, 1e-7}) {
    const Point2 inside = Between(limit, inner, share);
    if (FootprintFitsRegion(region, footprint, inside)) return inside;
  }
  return FitFootprintOnSegment(region, footprint, inner, limit);
}

// The search state: the edited component, and the other one, which moves to make room for it.
struct Approach {
  double value = 0;
  double other = 0;
};

class AxisSearch {
 public:
  AxisSearch(const ShiftRegion& region, const Footprint& footprint, ShiftAxis edited, double target)
      : region_(region), footprint_(footprint), edited_(edited), target_(target) {}

  bool Fits(double value, double other) const {
    return FootprintFitsRegion(region_, footprint_, ShiftPair(edited_, value, other));
  }

  double Toward(double start, double other) const {
    return BisectAxisTowardTarget(region_, footprint_, edited_, target_, start, other);
  }

  double Miss(double value) const { return std::fabs(value - target_); }

  // Starts at the sample nearest to the target; ties go to the one nearest to `old_other`.
  Approach Start(std::span<const Point2> samples, double old_other) const {
    Approach best = Split(samples[0]);
    for (const Point2 sample : samples.subspan(1)) {
      const Approach next = Split(sample);
      const double gain = Miss(best.value) - Miss(next.value);
      const bool moves_less = std::fabs(next.other - old_other) < std::fabs(best.other - old_other);
      // Samples in one grid row or column share a component, so equal misses are common; the
      // tolerance keeps rounding from deciding them.
      if (gain > kNearer || (gain >= -kNearer && moves_less)) best = next;
    }
    return {Toward(best.value, best.other), best.other};
  }

  // Moves the other component for as long as that brings the edited one closer to the target.
  Approach Refine(Approach at, double step) const {
    // Passes count moves as well as halvings. A first step of 0.01 needs 24 halvings to drop below
    // 1e-9, which leaves 16 passes for moves if it gets that far.
    for (int pass = 0; pass < 40 && step > kFinestStep && Miss(at.value) > kNearer; ++pass) {
      if (!Improve(at, at.other + step) && !Improve(at, at.other - step)) step /= 2;
    }
    return at;
  }

  // Moves the other component back towards its old value as far as the edited one allows.
  double Restore(const Approach& at, double old_other) const {
    if (Fits(at.value, old_other)) return old_other;
    return Between(at.other, old_other, BisectShare(24, [&](double share) {
                     return Fits(at.value, Between(at.other, old_other, share));
                   }));
  }

 private:
  Approach Split(Point2 shift) const {
    return {ShiftComponent(edited_, shift), ShiftComponent(OtherAxis(edited_), shift)};
  }

  bool Improve(Approach& at, double other) const {
    // Toward() bisects from this pair, so the pair has to fit first.
    if (!Fits(at.value, other)) return false;
    const double value = Toward(at.value, other);
    if (!(Miss(value) < Miss(at.value) - kNearer)) return false;
    at = {value, other};
    return true;
  }

  const ShiftRegion& region_;
  const Footprint& footprint_;
  const ShiftAxis edited_;
  const double target_;
};

}  // namespace

Point2 ShiftPair(ShiftAxis edited, double value, double other) {
  return edited == ShiftAxis::kHorizontal ? Point2{value, other} : Point2{other, value};
}

double ShiftComponent(ShiftAxis axis, Point2 shift) {
  return axis == ShiftAxis::kHorizontal ? shift.x : shift.y;
}

ShiftAxis OtherAxis(ShiftAxis axis) {
  return axis == ShiftAxis::kHorizontal ? ShiftAxis::kVertical : ShiftAxis::kHorizontal;
}

std::optional<Point2> MoveShiftIntoRegion(const ShiftRegion& region, const Footprint& footprint,
                                          Point2 target) {
  if (!IsFinite(target)) return std::nullopt;
  if (FootprintFitsRegion(region, footprint, target)) return target;

  const Polygon fitting = FittingShifts(region, footprint);
  if (fitting.empty()) {
    // An empty set means that the region is not convex or has no room, and the two cases are not
    // told apart here.
    if (const auto nearest = NearestFittingShift(region, footprint, target)) return nearest;
  }
  const std::optional<Point2> inner = FindFittingShift(region, footprint);
  if (!inner) return std::nullopt;
  // Without the exact set, the result is a point where the line from `inner` to the target stops
  // fitting, so it depends on `inner`.
  if (fitting.empty()) return FitFootprintOnSegment(region, footprint, *inner, target);
  return StepInside(region, footprint, NearestOnOutline(fitting, target), *inner);
}

double BisectAxisTowardTarget(const ShiftRegion& region, const Footprint& footprint,
                              ShiftAxis edited, double target, double start, double other) {
  const auto fits = [&](double value) {
    return FootprintFitsRegion(region, footprint, ShiftPair(edited, value, other));
  };
  // Bisection never yields a share of 1, so the target itself needs its own test. Otherwise 24
  // halvings narrow the limit down to about 6e-8 of the distance between `start` and `target`.
  if (fits(target)) return target;
  return Between(start, target, BisectShare(24, [&](double share) {
                   return fits(Between(start, target, share));
                 }));
}

std::optional<Point2> ApproachShiftAlongAxis(const ShiftRegion& region, const Footprint& footprint,
                                             ShiftAxis edited, double target, double other) {
  if (!std::isfinite(target)) return std::nullopt;
  std::optional<Point2> nearest;
  if (!RegionIsConvex(region)) {
    nearest = NearestFittingShift(region, footprint, ShiftPair(edited, target, other));
  }
  const FeasibleBox box = FeasibleShiftBox(region, footprint);
  const std::vector<Point2> samples = SampleFittingShifts(box, region, footprint);
  if (samples.empty()) return nearest;

  const AxisSearch search(region, footprint, edited, target);
  // The search varies the component that is not being edited, so its first step is one grid cell
  // along that axis.
  const double room =
      edited == ShiftAxis::kHorizontal ? box.y_to - box.y_from : box.x_to - box.x_from;
  const Approach found = search.Refine(search.Start(samples, other), room / kSamplesPerAxis);
  // The direct result wins only by a clear margin; on a tie the searched one is used, as its other
  // component is moved back towards `other`.
  if (nearest &&
      search.Miss(ShiftComponent(edited, *nearest)) < search.Miss(found.value) - kNearer) {
    return nearest;
  }
  return ShiftPair(edited, found.value, search.Restore(found, other));
}

Polygon ShiftRegionIntersection(const ShiftRegion& region, std::span<const Point2> deltas) {
  if (!RegionHasArea(region)) return {};
  Polygon convex = ConvexCcwPolygon(region.polygon);
  if (convex.empty() || deltas.empty()) return convex;
  // The deltas stand in for picture corners: deltas of -0.2 and 0.2 in x narrow a zone from -0.5
  // to 0.5 down to -0.3 to 0.3. The shift without a delta is checked only if a zero delta is
  // listed.
  return CommonPositions(convex, deltas);
}

}  // namespace kavel
