// A brute-force reference for the nearest fitting shift: tries every pair of lines along which a
// picture touches the region.
#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "engine/placement/stack_fit.h"

namespace kavel {

// on_limit passes the inclusive edge rule. shift is that point moved by 1e-8 so that it passes the
// default rule, or the same point if no move helps.
struct EveryPairResult {
  Point2 on_limit;
  Point2 shift;
};

// Collects the point nearest to the target on each touch line and the crossings of these lines,
// then returns the nearest one that fits. The target itself is not tried, so callers must deal
// with one that already fits. The work grows with the square of the lines: a four-sided region and
// three offsets give 96 lines and 4560 pairs.
inline std::optional<EveryPairResult> EveryPairSearch(const ShiftRegion& region,
                                                      const Footprint& footprint, Point2 target) {
  const Polygon& p = region.polygon;
  const double hx = footprint.half_size.x, hy = footprint.half_size.y;
  std::vector<Point2> offsets{{0, 0}};
  offsets.insert(offsets.end(), footprint.offsets.begin(), footprint.offsets.end());

  struct Line {
    Point2 a, d;
  };
  std::vector<Line> lines;
  const auto add = [&](double ax, double ay, double bx, double by) {
    lines.push_back({{ax, ay}, {bx - ax, by - ay}});
  };
  for (const Point2 o : offsets) {
    for (std::size_t i = 0; i < p.size(); ++i) {
      const Point2 a = p[i], b = p[(i + 1) % p.size()];
      for (const auto& [sx, sy] : {std::pair{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        // A corner of the picture slides along a region edge: the shift is the edge point minus
        // the corner's own place.
        const double cx = o.x + sx * hx, cy = o.y + sy * hy;
        add(a.x - cx, a.y - cy, b.x - cx, b.y - cy);
      }
      // A region vertex slides along a side of the picture. At x + hx the picture's left side
      // touches the vertex.
      const double x = a.x - o.x, y = a.y - o.y;
      add(x + hx, y - hy, x + hx, y + hy);
      add(x - hx, y + hy, x - hx, y - hy);
      add(x + hx, y + hy, x - hx, y + hy);
      add(x - hx, y - hy, x + hx, y - hy);
    }
  }

  std::vector<std::pair<double, Point2>> candidates;
  const auto consider = [&](const Line& line, double t) {
    const Point2 at{line.a.x + t * line.d.x, line.a.y + t * line.d.y};
    candidates.emplace_back(std::pow(at.x - target.x, 2) + std::pow(at.y - target.y, 2), at);
  };
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto& [a, d] = lines[i];
    const double squared = d.x * d.x + d.y * d.y;
    const double along = (target.x - a.x) * d.x + (target.y - a.y) * d.y;
    // A line without length, as from a picture of zero width, would divide by zero, so its start
    // is used.
    consider(lines[i], squared > 1e-24 ? std::clamp(along / squared, 0.0, 1.0) : 0);
    for (std::size_t j = i + 1; j < lines.size(); ++j) {
      const auto& [b, e] = lines[j];
      const double cross = d.x * e.y - d.y * e.x;
      // Parallel lines have no single crossing.
      if (std::fabs(cross) < 1e-18) continue;
      const double s = ((b.x - a.x) * e.y - (b.y - a.y) * e.x) / cross;
      const double t = ((b.x - a.x) * d.y - (b.y - a.y) * d.x) / cross;
      // The slack keeps crossings at the very end of a line, which rounding could push just
      // outside.
      constexpr double kLow = -1e-12, kHigh = 1.000000000001;
      if (s >= kLow && s <= kHigh && t >= kLow && t <= kHigh) consider(lines[i], s);
    }
  }
  std::ranges::sort(candidates, {}, [](const auto& c) { return c.first; });

  for (const auto& [distance, at] : candidates) {
    if (!FootprintFitsRegion(region, footprint, at, EdgeRule::kInclusive)) continue;
    for (const auto& [x, y] :
         {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}}) {
      const Point2 nudged{at.x + 1e-8 * x, at.y + 1e-8 * y};
      if (FootprintFitsRegion(region, footprint, nudged)) return EveryPairResult{at, nudged};
    }
    return EveryPairResult{at, at};
  }
  return std::nullopt;
}

}  // namespace kavel
