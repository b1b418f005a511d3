/*
 * Tests a rig's footprint against a region and looks for a shift that passes. The footprint test
 * is the one criterion behind the sampling, the bisection and the central search, so a change to
 * it reaches them all. The feasible box only narrows down where to look: it is taken from the
 * outline's extremes, so shifts inside it still have to be tested.
 */
#include "engine/placement/stack_fit.h"

#include <algorithm>

namespace kavel {
namespace {

std::vector<std::int32_t> FirstAndLast(std::int32_t count) {
  if (count < 2) return {0};
  return {0, count - 1};
}

}  // namespace

Footprint PictureFootprint(const ShiftRegion& region, std::span<const Point2> offsets,
                           double margin) {
  return {{HalfWidth(region) - margin, HalfHeight(region) - margin}, offsets};
}

bool FootprintFitsRegion(const ShiftRegion& region, const Footprint& footprint, Point2 shift,
                         EdgeRule rule) {
  const auto fits = [&](Point2 centre) {
    return RectInsidePolygon(region.polygon, rule, centre, footprint.half_size);
  };
  return fits(shift) && std::ranges::all_of(footprint.offsets, [&](Point2 o) {
           return fits({shift.x + o.x, shift.y + o.y});
         });
}

std::vector<Point2> TileOffsets(const StackGrid& grid, double scale) {
  std::vector<Point2> offsets;
  if (!TilingEnabled(grid) || !(scale > 1e-6)) return offsets;
  // The other units lie evenly spaced between the corner units, so in a convex region they fit
  // whenever the corner units do. A 3 x 4 grid gives four offsets instead of twelve.
  for (const std::int32_t row : FirstAndLast(grid.units)) {
    for (const std::int32_t column : FirstAndLast(grid.units_cross)) {
      const Point2 place = TileOffset(grid, row, column);
      // A unit above the centre must shift its picture down, hence the minus sign. With two rows
      // 0.5 apart and a scale of 2, the top unit sits at 0.25 and gets -0.125.
      offsets.push_back({place.x / scale, -place.y / scale});
    }
  }
  return offsets;
}

Point2 FitFootprintOnSegment(const ShiftRegion& region, const Footprint& footprint, Point2 from,
                             Point2 to) {
  return Between(from, to, BisectShare(20, [&](double share) {
                   return FootprintFitsRegion(region, footprint, Between(from, to, share));
                 }));
}

bool RegionIsConvex(const ShiftRegion& region) {
  return !ConvexCcwPolygon(region.polygon).empty();
}

FeasibleBox FeasibleShiftBox(const ShiftRegion& region, const Footprint& footprint) {
  // The default box is not valid, and taking the extremes below needs at least one point.
  if (region.polygon.size() < 3) return {};
  const auto [left, right] = std::ranges::minmax(region.polygon, {}, &Point2::x);
  const auto [bottom, top] = std::ranges::minmax(region.polygon, {}, &Point2::y);
  const Point2 low{left.x + footprint.half_size.x, bottom.y + footprint.half_size.y};
  const Point2 high{right.x - footprint.half_size.x, top.y - footprint.half_size.y};
  FeasibleBox box{low.x, high.x, low.y, high.y};
  for (const Point2 o : footprint.offsets) {
    // Each copy must stay within the same limits. With limits of -0.5 and 0.5, an offset of 0.2
    // lowers the upper one to 0.3 and leaves the lower one as it is.
    box.x_from = std::max(box.x_from, low.x - o.x);
    box.x_to = std::min(box.x_to, high.x - o.x);
    box.y_from = std::max(box.y_from, low.y - o.y);
    box.y_to = std::min(box.y_to, high.y - o.y);
  }
  box.valid = box.x_from <= box.x_to && box.y_from <= box.y_to;
  return box;
}

Point2 FeasibleShiftBoxSize(const ShiftRegion& region, const Footprint& footprint) {
  const FeasibleBox box = FeasibleShiftBox(region, footprint);
  if (!box.valid) return {};
  return {box.x_to - box.x_from, box.y_to - box.y_from};
}

std::vector<Point2> SampleFittingShifts(const FeasibleBox& box, const ShiftRegion& region,
                                        const Footprint& footprint) {
  std::vector<Point2> samples;
  if (!box.valid) return samples;
  const double step_x = (box.x_to - box.x_from) / kSamplesPerAxis;
  const double step_y = (box.y_to - box.y_from) / kSamplesPerAxis;
  for (int row = 0; row < kSamplesPerAxis; ++row) {
    for (int column = 0; column < kSamplesPerAxis; ++column) {
      const Point2 shift{box.x_from + (column + 0.5) * step_x, box.y_from + (row + 0.5) * step_y};
      if (FootprintFitsRegion(region, footprint, shift)) samples.push_back(shift);
    }
  }
  return samples;
}

std::optional<Point2> FindFittingShift(const ShiftRegion& region, const Footprint& footprint) {
  Point2 centred;
  if (!footprint.offsets.empty()) {
    const Point2 mean = MeanPoint(footprint.offsets);
    centred = {-mean.x, -mean.y};
  }
  if (FootprintFitsRegion(region, footprint, centred)) return centred;

  const std::vector<Point2> samples =
      SampleFittingShifts(FeasibleShiftBox(region, footprint), region, footprint);
  if (samples.empty()) return std::nullopt;
  const Point2 middle = MeanPoint(samples);
  // In a region with a notch, the mean of fitting samples may itself not fit. The sample nearest
  // to it is then used, as it has already passed the test.
  if (FootprintFitsRegion(region, footprint, middle)) return middle;
  return *std::ranges::min_element(samples, {},
                                   [&](Point2 sample) { return SquaredDistance(sample, middle); });
}

}  // namespace kavel
