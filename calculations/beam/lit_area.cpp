/*
 * Computes how much of the receivers' surface is lit by at least one source. Each source with a
 * picture becomes a frustum of five planes, each triangle is clipped in the frustum's own frame,
 * and the pieces are flattened into the triangle's plane, where their union counts overlaps once.
 * A second pass samples each lit triangle through the caller's filter and scales its area by the
 * visible fraction. The sampling budget is shared out by area, so all lit areas must be known
 * before that pass starts.
 */
#include "calculations/beam/lit_area.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "calculations/beam/union_area.h"
#include "engine/math/unit_vector.h"

namespace kavel {
namespace {

// Applies to a triangle's first edge and also to the cross product of two edges, whose length is
// twice the triangle's area.
constexpr double kLeastLength = 1e-12;

struct BeamFrustum {
  // Index into the caller's sources, not into the list of frusta, which leaves out sources without
  // a picture.
  std::size_t source = 0;
  std::array<Plane, 5> planes;  // in the source's frame
  Matrix4x4 world_to_local;
  Matrix4x4 local_to_world;
};

// The beam runs along -z, and a point is inside a plane where a*x + b*y + c*z + d <= 0. At depth D
// the picture spans x from (ox - sx) * D to (ox + sx) * D. With width 4, both distances 8, matrix
// width 1 and a horizontal shift of 0.1, sx is 0.25 and ox is -0.05, so at depth 8 it reaches from
// -2.4 to 1.6: still 4 wide, moved by a tenth of its width.
BeamFrustum MakeFrustum(std::size_t index, const ProjectorLightSource& source) {
  const double width = source.screen_width;
  const double height = width * source.aspect;
  const double sx = width / (2 * source.screen_distance);
  const double sy = height / (2 * source.screen_distance);
  double ox = 0;
  double oy = 0;
  // Without a usable nominal distance the offsets stay 0, since the shift is divided by it.
  if (source.nominal_distance > 1e-6) {
    const double base = source.matrix_width * source.nominal_distance;
    ox = -source.lens_shift_h * width / base;
    oy = source.lens_shift_v * (source.shift_base_is_height ? height : width) / base;
  }
  return {.source = index,
          .planes = {{{1, 0, sx + ox, 0},
                      {-1, 0, sx - ox, 0},
                      {0, 1, sy + oy, 0},
                      {0, -1, sy - oy, 0},
                      {0, 0, 1, 1e-6}}},
          .world_to_local = source.cone_world.Inverse(),
          .local_to_world = source.cone_world};
}

std::vector<BeamFrustum> MakeFrusta(std::span<const ProjectorLightSource> sources) {
  std::vector<BeamFrustum> frusta;
  for (std::size_t i = 0; i < sources.size(); ++i) {
    if (sources[i].HasPicture()) frusta.push_back(MakeFrustum(i, sources[i]));
  }
  return frusta;
}

// A 2D coordinate system in a triangle's plane.
struct TrianglePlane {
  // The axes are perpendicular unit vectors, so lengths and areas measured in 2D are those of the
  // real surface.
  Vector3D origin;
  Vector3D axis_u;
  Vector3D axis_v;

  Point2 ToPlane(const Vector3D& p) const {
    return {Dot(p - origin, axis_u), Dot(p - origin, axis_v)};
  }
  Vector3D ToWorld(const Point2& p) const { return origin + p.x * axis_u + p.y * axis_v; }
};

// Returns nullopt for a degenerate triangle.
std::optional<TrianglePlane> MakePlane(const Vector3D& p0, const Vector3D& p1, const Vector3D& p2) {
  const auto u = UnitVector(p1 - p0, kLeastLength);
  const auto normal = UnitVector(Cross(p1 - p0, p2 - p0), kLeastLength);
  if (!u || !normal) return std::nullopt;
  return TrianglePlane{p0, *u, Cross(*normal, *u)};
}

// Tests whether a convex outline contains a point. `orientation` is -1 for a clockwise outline.
bool Contains(const Polygon& outline, double orientation, const Point2& p) {
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const Point2& a = outline[i];
    const Point2 b = NextCorner(outline, i);
    // Twice the signed area of the triangle a, b, p. For the edge (0, 0) to (2, 0) the point (1,
    // 1) gives 2, inside a counter-clockwise outline, and (1, -1) gives -2, outside. A point on an
    // edge gives 0 and counts as inside.
    const double side = (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x);
    if (orientation * side < 0) return false;
  }
  return true;
}

// The source that lights an outline.
struct OutlineSource {
  std::size_t index = 0;
  double orientation = 1;
};

struct LitTriangle {
  TrianglePlane plane;
  // Parallel to `sources`: entry i of one belongs to entry i of the other, so both must grow
  // together.
  std::vector<Polygon> outlines;
  std::vector<OutlineSource> sources;  // one per outline
  // The area of the outlines' union, less than their sum where beams overlap.
  double area = 0;
};

// A mesh together with its points transformed into each frustum's frame.
class ReceiverInFrusta {
 public:
  ReceiverInFrusta(const ReceiverMesh& mesh, std::span<const BeamFrustum> frusta)
      : mesh_(mesh), frusta_(frusta) {
    // Transforms each point once per frustum, so triangles that share corners don't repeat the
    // work. `local_[i]` belongs to `frusta_[i]`. The mesh and the frusta are only referred to and
    // must outlive this object.
    for (const BeamFrustum& frustum : frusta) {
      std::vector<Vector3D>& local = local_.emplace_back();
      local.reserve(mesh.points.size());
      for (const Vector3D& p : mesh.points) {
        local.push_back(frustum.world_to_local.TransformPoint(p));
      }
    }
  }

  // Gives nullopt for an index outside the mesh, a degenerate triangle and one that no beam
  // reaches, so each triangle that is returned has a positive area.
  std::optional<LitTriangle> Light(const std::array<std::int32_t, 3>& triangle) const {
    const auto count = static_cast<std::int64_t>(mesh_.points.size());
    for (const std::int32_t index : triangle) {
      if (index < 0 || index >= count) return std::nullopt;
    }
    const auto& [a, b, c] = triangle;
    const auto plane = MakePlane(mesh_.points[a], mesh_.points[b], mesh_.points[c]);
    if (!plane) return std::nullopt;
    LitTriangle lit{.plane = *plane};
    for (std::size_t i = 0; i < frusta_.size(); ++i) {
      Append(frusta_[i],
             ClipPolygonByPlanes({local_[i][a], local_[i][b], local_[i][c]}, frusta_[i].planes),
             lit);
    }
    lit.area = UnionAreaOfConvexPolygons(lit.outlines);
    if (!(lit.area > 0)) return std::nullopt;
    return lit;
  }

 private:
  static void Append(const BeamFrustum& frustum, const std::vector<Vector3D>& part,
                     LitTriangle& lit) {
    Polygon outline;
    for (const Vector3D& p : part) {
      outline.push_back(lit.plane.ToPlane(frustum.local_to_world.TransformPoint(p)));
    }
    const double area = SignedArea(outline);
    // Written as a negation so that NaN is dropped along with slivers.
    if (!(std::fabs(area) >= 1e-12)) return;
    lit.outlines.push_back(std::move(outline));
    lit.sources.push_back({frustum.source, area > 0 ? 1.0 : -1.0});
  }

  const ReceiverMesh& mesh_;
  const std::span<const BeamFrustum> frusta_;
  std::vector<std::vector<Vector3D>> local_;
};

class OcclusionSampler {
 public:
  // Keeps a reference to the filter and a view of the sources, so both must outlive the sampler.
  // The query count runs on across triangles, which is what lets the caller apply one cap to the
  // whole job.
  OcclusionSampler(std::span<const ProjectorLightSource> sources,
                   const LightSourceFilter& is_blocked)
      : sources_(sources), is_blocked_(is_blocked) {}

  std::int64_t Queries() const { return queries_; }

  // Estimates the unoccluded lit area from about `wanted` samples on a regular grid.
  double VisibleArea(const LitTriangle& lit, double wanted) {
    Point2 low = lit.outlines[0][0];
    Point2 high = low;
    for (const Polygon& outline : lit.outlines) {
      for (const Point2& p : outline) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
      }
    }
    const Point2 size{high.x - low.x, high.y - low.y};
    // Scales the wanted count up by the share of the bounding box that is unlit. For a box of area
    // 4, a lit area of 1 and 16 wanted samples this is 64 cells, an 8 by 8 grid with about 16
    // samples in the light. The clamp below keeps the grid at no more than 64 by 64.
    const double cells = std::max(size.x * size.y, 1e-12) * wanted / lit.area;
    const int grid = static_cast<int>(std::clamp(std::ceil(std::sqrt(cells)), 1.0, 64.0));
    int inside = 0;
    int visible = 0;
    for (int row = 0; row < grid; ++row) {
      for (int column = 0; column < grid; ++column) {
        const Sample sample = Look(
            lit, {low.x + (column + 0.5) * size.x / grid, low.y + (row + 0.5) * size.y / grid});
        inside += sample != Sample::kOutside;
        visible += sample == Sample::kVisible;
      }
    }
    // The grid supplies only a fraction, while the area itself comes from the clipping. With 12 of
    // 16 samples visible, three quarters of it count.
    if (inside > 0) return lit.area * visible / inside;
    // A thin outline can slip between all the grid points. One point inside the first outline then
    // decides for the whole triangle.
    return Look(lit, MeanPoint(lit.outlines[0])) == Sample::kVisible ? lit.area : 0;
  }

 private:
  enum class Sample { kOutside, kHidden, kVisible };

  // A point is visible if at least one source reaches it.
  Sample Look(const LitTriangle& lit, const Point2& at) {
    const Vector3D point = lit.plane.ToWorld(at);
    Sample sample = Sample::kOutside;
    for (std::size_t i = 0; i < lit.sources.size(); ++i) {
      const auto& [source, orientation] = lit.sources[i];
      if (!Contains(lit.outlines[i], orientation, at)) continue;
      ++queries_;
      // An empty filter blocks nothing. The query is counted before this test, so it counts with
      // or without a filter.
      if (!is_blocked_ ||
          !is_blocked_(static_cast<std::int64_t>(source), sources_[source], point)) {
        return Sample::kVisible;
      }
      // Hidden from this source only: a later one may still reach the point and make it visible.
      sample = Sample::kHidden;
    }
    return sample;
  }

  const std::span<const ProjectorLightSource> sources_;
  const LightSourceFilter& is_blocked_;
  std::int64_t queries_ = 0;
};

std::vector<LitTriangle> LightTriangles(std::span<const BeamFrustum> frusta,
                                        std::span<const ReceiverMesh> receivers) {
  std::vector<LitTriangle> triangles;
  for (const ReceiverMesh& mesh : receivers) {
    const ReceiverInFrusta receiver(mesh, frusta);
    for (const auto& triangle : mesh.triangles) {
      if (auto lit = receiver.Light(triangle)) triangles.push_back(std::move(*lit));
    }
  }
  return triangles;
}

}  // namespace

LitArea ClipLitPolygons(std::span<const ProjectorLightSource> sources,
                        std::span<const ReceiverMesh> receivers, const LightSourceFilter& isBlocked,
                        const LitAreaLimits& limits) {
  const std::vector<BeamFrustum> frusta = MakeFrusta(sources);
  if (frusta.empty()) return {};
  const std::vector<LitTriangle> triangles = LightTriangles(frusta, receivers);
  double total = 0;
  // Needed in full before sampling, as it divides every share. It is positive whenever the loop
  // below runs, because each triangle in the list has a positive area.
  for (const LitTriangle& lit : triangles) total += lit.area;

  OcclusionSampler sampler(sources, isBlocked);
  LitArea result;
  for (const LitTriangle& lit : triangles) {
    // Checked between triangles, so the one in progress may run past the cap. Those left over
    // count as fully visible, and the result is marked approximate.
    if (sampler.Queries() >= limits.visibilityQueryCap) {
      result.approximate = true;
      result.litArea += lit.area;
      continue;
    }
    // A triangle with area 2 out of a total of 10 gets 200 samples from a budget of 1000. The
    // outer `max` wins over the cap, so at least one sample is asked for.
    const double share = lit.area * limits.sampleBudget / total;
    result.litArea +=
        sampler.VisibleArea(lit, std::max(1.0, std::min<double>(share, limits.triangleSampleCap)));
  }
  return result;
}

// Cuts the polygon by one plane after another, each working on what the last one left. The input
// must be convex: then a cut adds at most one corner, which is what the reserve allows for.
std::vector<Vector3D> ClipPolygonByPlanes(std::vector<Vector3D> polygon,
                                          std::span<const Plane> planes) {
  for (const Plane& plane : planes) {
    const auto height = [&](const Vector3D& p) {
      return plane.a * p.x + plane.b * p.y + plane.c * p.z + plane.d;
    };
    std::vector<Vector3D> kept;
    kept.reserve(polygon.size() + 1);
    for (std::size_t i = 0; i < polygon.size(); ++i) {
      const Vector3D& current = polygon[i];
      const Vector3D& next = polygon[(i + 1) % polygon.size()];
      const double from = height(current);
      const double to = height(next);
      if (from <= 0) kept.push_back(current);
      if ((from <= 0) != (to <= 0)) {
        // One end is at or below 0 and the other above, so the divisor can't be 0. From -1 to 3
        // the factor is -1 / -4 = 0.25, a quarter of the way. A corner exactly on the plane can
        // appear twice, which adds no area.
        kept.push_back(current + from / (from - to) * (next - current));
      }
    }
    polygon = std::move(kept);
  }
  // A point or a line left over from the cuts has no area and is returned as an empty polygon.
  if (polygon.size() <= 2) polygon.clear();
  return polygon;
}

}  // namespace kavel
