// The plane is cut into vertical slabs at every corner and every intersection of two outlines.
// Within a slab no edge begins, ends or crosses another, so the covered height is linear and its
// value at the slab's centre gives the area.
#include "calculations/beam/union_area.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "engine/math/finite.h"

namespace kavel {
namespace {

struct Edge {
  Point2 a, b;
};

// Starts inverted, so the first height replaces both ends, and an interval that was never touched
// fails the low < high test in CoveredHeight.
struct Interval {
  double low = std::numeric_limits<double>::infinity();
  double high = -std::numeric_limits<double>::infinity();
};

// Gives one edge per corner, starting at that corner. SlabLimits relies on this when it cuts at
// `a` only.
std::vector<Edge> EdgesOf(const Polygon& polygon) {
  std::vector<Edge> edges;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    edges.push_back({polygon[i], NextCorner(polygon, i)});
  }
  return edges;
}

void AppendCrossing(const Edge& e, const Edge& f, std::vector<double>& cuts) {
  const double ex = e.b.x - e.a.x, ey = e.b.y - e.a.y;
  const double fx = f.b.x - f.a.x, fy = f.b.y - f.a.y;
  const double cross = ex * fy - ey * fx;
  // Parallel edges have no single crossing. Where they overlap, their ends are already cuts.
  if (std::fabs(cross) < 1e-18) return;
  const double dx = f.a.x - e.a.x, dy = f.a.y - e.a.y;
  const double s = (dx * fy - dy * fx) / cross;
  const double t = (dx * ey - dy * ex) / cross;
  // Ends are excluded because corners are cuts anyway. The edges (0,0)-(2,2) and (0,2)-(2,0) give
  // cross -8 and s = t = 0.5, hence a cut at x = 1.
  if (s > 0 && s < 1 && t > 0 && t < 1) cuts.push_back(e.a.x + s * ex);
}

std::vector<double> SlabLimits(std::span<const std::vector<Edge>> outlines) {
  std::vector<double> cuts;
  for (std::size_t i = 0; i < outlines.size(); ++i) {
    for (const Edge& e : outlines[i]) {
      cuts.push_back(e.a.x);
      // Starting at i + 1 visits each pair of outlines once. Edges of one convex outline meet only
      // at its corners, so they need no test.
      for (std::size_t j = i + 1; j < outlines.size(); ++j) {
        for (const Edge& f : outlines[j]) AppendCrossing(e, f, cuts);
      }
    }
  }
  std::ranges::sort(cuts);
  return cuts;
}

// For a convex outline the line at x crosses two edges at most, so their lowest and highest y
// bound the covered part.
Interval HeightAt(const std::vector<Edge>& outline, double x) {
  Interval height;
  for (const auto& [a, b] : outline) {
    // Skips edges with both ends on the same side of x. That includes vertical ones, so the
    // division below never has a zero denominator.
    if ((a.x <= x) == (b.x <= x)) continue;
    const double y = a.y + (x - a.x) * (b.y - a.y) / (b.x - a.x);
    height.low = std::min(height.low, y);
    height.high = std::max(height.high, y);
  }
  return height;
}

double CoveredHeight(std::span<const std::vector<Edge>> outlines, double x,
                     std::vector<Interval>& heights) {
  // The caller's buffer is reused for every slab to save allocations; its old content does not
  // matter.
  heights.clear();
  for (const std::vector<Edge>& outline : outlines) {
    const Interval height = HeightAt(outline, x);
    if (height.low < height.high) heights.push_back(height);
  }
  std::ranges::sort(heights, {}, &Interval::low);
  double covered = 0;
  double top = -std::numeric_limits<double>::infinity();
  for (const Interval& height : heights) {
    // With the intervals sorted by their lower end, only the part above `top` is new. [0, 2], [1,
    // 3] and [1.5, 2.5] add 2, 1 and 0, which makes 3.
    if (height.high > top) covered += height.high - std::max(height.low, top);
    top = std::max(top, height.high);
  }
  return covered;
}

}  // namespace

double UnionAreaOfConvexPolygons(std::span<const Polygon> polygons) {
  // A single polygon needs no slabs. The fabs accepts either winding, and an area that is not
  // finite becomes 0, in line with the polygons ignored below.
  if (polygons.size() == 1) {
    const double area = std::fabs(SignedArea(polygons[0]));
    return std::isfinite(area) ? area : 0;
  }
  std::vector<std::vector<Edge>> outlines;
  for (const Polygon& polygon : polygons) {
    // A NaN among the cuts would break the sort's ordering, so such polygons are dropped before
    // any edge is built.
    if (std::ranges::all_of(polygon, IsFinite)) outlines.push_back(EdgesOf(polygon));
  }
  const std::vector<double> cuts = SlabLimits(outlines);
  std::vector<Interval> heights;
  double area = 0;
  for (std::size_t i = 1; i < cuts.size(); ++i) {
    const double width = cuts[i] - cuts[i - 1];
    // Corners that share an x produce repeated cuts, and these slabs without width are skipped.
    // With no cuts at all the loop does not run and the area is 0.
    if (width < 1e-12) continue;
    area += width * CoveredHeight(outlines, (cuts[i - 1] + cuts[i]) / 2, heights);
  }
  return area;
}

}  // namespace kavel
