// At a shift limit, either a corner of a picture touches an edge of the region, or a side of a
// picture touches a corner of the region. The shifts with one such contact form a line, so the
// nearest fitting shift is either the point on a line nearest to the target or the intersection of
// two lines. Two things keep the number of pairs small: lines are visited nearest first, stopping
// once they are farther away than a known fitting shift; and most of each line is blocked, because
// another edge of the region cuts through a picture there.
#include "engine/placement/nearest_shift.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/math/finite.h"

namespace kavel {
namespace {

Point2 Minus(Point2 a, Point2 b) {
  return {a.x - b.x, a.y - b.y};
}
double Cross(Point2 a, Point2 b) {
  return a.x * b.y - a.y * b.x;
}

struct ContactLine {
  Point2 from;
  Point2 to;
  std::size_t barrier = 0;      // index of the barrier of this line's own edge
  double squared_distance = 0;  // to the target
};

// The part of a contact line that may contain a fitting shift.
struct OpenPart {
  Point2 from;
  Point2 direction;
  double first = 0;
  double last = 1;

  Point2 At(double share) const {
    return {from.x + share * direction.x, from.y + share * direction.y};
  }
  bool IsEmpty() const { return !(first <= last); }
};

// The shifts at which one edge of the region cuts through one picture: that edge, widened by half
// the picture on every side. This is the part of the box within `band` of the edge's line.
struct Barrier {
  Point2 low;
  Point2 high;
  Point2 from;
  Point2 direction;
  double band = 0;  // distance times the length of `direction`

  bool Blocks(Point2 p) const {
    return p.x > low.x && p.x < high.x && p.y > low.y && p.y < high.y &&
           std::fabs(Cross(direction, Minus(p, from))) < band;
  }
};

Barrier MakeBarrier(Point2 from, Point2 to, Point2 half) {
  const Point2 direction = Minus(to, from);
  return {.low = {std::min(from.x, to.x) - half.x, std::min(from.y, to.y) - half.y},
          .high = {std::max(from.x, to.x) + half.x, std::max(from.y, to.y) + half.y},
          .from = from,
          .direction = direction,
          .band = std::fabs(direction.x) * half.y + std::fabs(direction.y) * half.x};
}

// Returns how much to shrink a picture before testing it against barriers, so that the exact test
// agrees despite rounding.
double BarrierMargin(const Polygon& polygon, std::span<const Point2> offsets) {
  double extent = 0;
  for (const std::span<const Point2> points : {std::span<const Point2>(polygon), offsets}) {
    for (const Point2 p : points) extent = std::max({extent, std::fabs(p.x), std::fabs(p.y)});
  }
  return std::max(1e-8, extent * 1e-11);
}

// Makes one barrier per offset and edge; none if the picture is too small to be cut.
std::vector<Barrier> MakeBarriers(const Polygon& polygon, Point2 half,
                                  std::span<const Point2> offsets) {
  const double margin = BarrierMargin(polygon, offsets);
  const Point2 core{half.x - margin, half.y - margin};
  std::vector<Barrier> barriers;
  if (!(core.x > 0 && core.y > 0)) return barriers;
  barriers.reserve(polygon.size() * offsets.size());
  for (const Point2 offset : offsets) {
    for (std::size_t i = 0; i < polygon.size(); ++i) {
      barriers.push_back(
          MakeBarrier(Minus(polygon[i], offset), Minus(NextCorner(polygon, i), offset), core));
    }
  }
  return barriers;
}

std::vector<ContactLine> ContactLinesNearestFirst(const Polygon& polygon, Point2 half,
                                                  std::span<const Point2> offsets, Point2 target) {
  std::vector<ContactLine> lines;
  lines.reserve(8 * polygon.size() * offsets.size());
  std::size_t barrier = 0;
  const auto add = [&](Point2 from, Point2 to) {
    lines.push_back(
        {from, to, barrier, SquaredDistance(NearestOnSegment(from, to, target), target)});
  };
  for (const Point2 offset : offsets) {
    for (std::size_t i = 0; i < polygon.size(); ++i, ++barrier) {
      const Point2 corner = Minus(polygon[i], offset);
      const Point2 next = Minus(NextCorner(polygon, i), offset);
      const Point2 around[] = {
          {-half.x, -half.y}, {half.x, -half.y}, {half.x, half.y}, {-half.x, half.y}};
      for (int k = 0; k < 4; ++k) {
        add(Minus(corner, around[k]), Minus(next, around[k]));
        add(Minus(corner, around[k]), Minus(corner, around[(k + 1) % 4]));
      }
    }
  }
  std::ranges::sort(lines, {}, &ContactLine::squared_distance);
  return lines;
}

struct Range {
  double first = -std::numeric_limits<double>::infinity();
  double last = std::numeric_limits<double>::infinity();
};

// Narrows `range` to the parameters t for which value + t * slope lies between the limits.
void KeepBetween(double low, double high, double value, double slope, Range& range) {
  if (slope == 0) return;  // constant, and known by the caller to be within the limits
  const double a = (low - value) / slope;
  const double b = (high - value) / slope;
  range.first = std::max(range.first, std::min(a, b));
  range.last = std::min(range.last, std::max(a, b));
}

// Returns the parameter range of the part's line inside a barrier, which must block some of it.
Range BlockedRange(const Barrier& barrier, const OpenPart& part) {
  Range range;
  KeepBetween(barrier.low.x, barrier.high.x, part.from.x, part.direction.x, range);
  KeepBetween(barrier.low.y, barrier.high.y, part.from.y, part.direction.y, range);
  KeepBetween(-barrier.band, barrier.band, Cross(barrier.direction, Minus(part.from, barrier.from)),
              Cross(barrier.direction, part.direction), range);
  return range;
}

// Trims the blocked ends of the line. Sections blocked only in the middle are kept.
OpenPart FindOpenPart(const ContactLine& line, std::span<const Barrier> barriers) {
  OpenPart part{line.from, Minus(line.to, line.from)};
  const auto cut_at = [&](const Barrier& barrier) {
    if (barrier.Blocks(part.At(part.first))) part.first = BlockedRange(barrier, part).last;
    if (barrier.Blocks(part.At(part.last))) part.last = BlockedRange(barrier, part).first;
  };
  // The line's own edge and its successors are the most likely to block all of it.
  for (std::size_t i = line.barrier; i < barriers.size() && !part.IsEmpty(); ++i) {
    cut_at(barriers[i]);
  }
  const std::size_t rest = std::min(line.barrier, barriers.size());
  for (std::size_t i = 0; i < rest && !part.IsEmpty(); ++i) cut_at(barriers[i]);
  return part;
}

std::optional<Point2> Crossing(const OpenPart& a, const OpenPart& b) {
  constexpr double kEnd = 1e-12;
  const double cross = Cross(a.direction, b.direction);
  if (std::fabs(cross) < 1e-18) return std::nullopt;
  const Point2 between = Minus(b.from, a.from);
  const double s = Cross(between, b.direction) / cross;
  const double t = Cross(between, a.direction) / cross;
  const bool both_open =
      s >= a.first - kEnd && s <= a.last + kEnd && t >= b.first - kEnd && t <= b.last + kEnd;
  if (!both_open) return std::nullopt;
  return a.At(s);
}

class NearestSearch {
 public:
  NearestSearch(const ShiftRegion& region, const Footprint& footprint, Point2 target)
      : region_(region), footprint_(footprint), target_(target) {}

  std::optional<Point2> Run() {
    std::vector<Point2> offsets{{0, 0}};
    offsets.insert(offsets.end(), footprint_.offsets.begin(), footprint_.offsets.end());
    const std::vector<Barrier> barriers =
        MakeBarriers(region_.polygon, footprint_.half_size, offsets);
    std::vector<OpenPart> parts;
    for (const ContactLine& line :
         ContactLinesNearestFirst(region_.polygon, footprint_.half_size, offsets, target_)) {
      if (line.squared_distance > squared_distance_) break;
      const OpenPart part = FindOpenPart(line, barriers);
      if (part.IsEmpty()) continue;
      Consider(NearestOnSegment(line.from, line.to, target_));
      for (const OpenPart& other : parts) {
        if (const std::optional<Point2> crossing = Crossing(other, part)) Consider(*crossing);
      }
      parts.push_back(part);
    }
    return nearest_;
  }

 private:
  void Consider(Point2 shift) {
    const double squared_distance = SquaredDistance(shift, target_);
    if (!(squared_distance < squared_distance_) || tests_left_ == 0) return;
    --tests_left_;
    if (!FootprintFitsRegion(region_, footprint_, shift, EdgeRule::kInclusive)) return;
    nearest_ = shift;
    squared_distance_ = squared_distance;
  }

  const ShiftRegion& region_;
  const Footprint& footprint_;
  const Point2 target_;
  // Bounds the running time for outlines with very many self-intersections.
  int tests_left_ = 20000;
  std::optional<Point2> nearest_;
  double squared_distance_ = std::numeric_limits<double>::infinity();
};

// Moves the shift slightly inside the limit, so that the strict test passes too.
Point2 NudgeInward(const ShiftRegion& region, const Footprint& footprint, Point2 shift) {
  constexpr double kNudge = 1e-8;
  constexpr Point2 kDirections[] = {{1, 0}, {-1, 0}, {0, 1},  {0, -1},
                                    {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
  for (const Point2 direction : kDirections) {
    const Point2 nudged{shift.x + kNudge * direction.x, shift.y + kNudge * direction.y};
    if (FootprintFitsRegion(region, footprint, nudged)) return nudged;
  }
  return shift;
}

}  // namespace

std::optional<Point2> NearestFittingShift(const ShiftRegion& region, const Footprint& footprint,
                                          Point2 target) {
  const bool usable = region.polygon.size() >= 3 && IsFinite(target) &&
                      IsFinite(footprint.half_size) &&
                      std::ranges::all_of(region.polygon, IsFinite) &&
                      std::ranges::all_of(footprint.offsets, IsFinite);
  if (!usable) return std::nullopt;
  const std::optional<Point2> nearest = NearestSearch(region, footprint, target).Run();
  if (!nearest) return std::nullopt;
  return NudgeInward(region, footprint, *nearest);
}

}  // namespace kavel
