/*
 * Draws triangles into a square depth image as one beam sees them, and answers from it whether a
 * point lies behind what was drawn. Each triangle is moved into the beam's frame, cut at the near
 * plane, projected and filled as a fan; a texel keeps the smallest depth drawn on it. Drawing and
 * lookup both place points with TexelAt, so they need the same beam. Reset comes first, since a
 * mask without texels takes no triangles.
 */
#include "engine/luma/shadow_mask.h"

#include <algorithm>
#include <cmath>

#include "engine/beam/shadow_ray.h"

namespace kavel {
namespace {

constexpr double kNearPlane = 0.02;

struct MaskVertex {
  Point2 texel;
  double inverse_depth = 0;
};

// A triangle that the near plane cuts has at most four corners.
struct MaskPolygon {
  std::array<MaskVertex, 4> corners;
  int count = 0;
};

MaskPolygon ClipAndProject(const ShadowMask& mask, const LumaBeam& beam,
                           const ShadowTriangle& triangle) {
  MaskPolygon polygon;
  const auto add = [&](const Vector3D& p) {
    const Point2 offset = {p.x + beam.shift_u * p.z, p.y + beam.shift_v * p.z};
    // The beam looks along negative z, so -p.z is the depth. Its inverse is kept because that,
    // unlike the depth, varies linearly across the projected triangle.
    polygon.corners[polygon.count++] = {mask.TexelAt(beam, offset, -p.z), -1 / p.z};
  };
  std::array<Vector3D, 3> local;
  for (int i = 0; i < 3; ++i) local[i] = beam.world_to_beam.TransformPoint(triangle.vertices[i]);
  for (int i = 0; i < 3; ++i) {
    const Vector3D& from = local[i];
    const Vector3D& to = local[(i + 1) % 3];
    const bool in_front = from.z <= -kNearPlane;
    if (in_front) add(from);
    // Only an edge with exactly one end in front gets here, so the two z differ and the division
    // is defined. From z = -0.01 to -0.05 the factor is 0.25.
    if (in_front != (to.z <= -kNearPlane)) {
      const Vector3D crossing = from + (to - from) * ((-kNearPlane - from.z) / (to.z - from.z));
      add({crossing.x, crossing.y, -kNearPlane});
    }
  }
  return polygon;
}

// Twice the signed area of (a, b, p). Swapping a and b negates it exactly, so no texel falls
// between two triangles that share an edge.
double EdgeFunction(const Point2& a, const Point2& b, const Point2& p) {
  return (a.x - p.x) * (b.y - p.y) - (a.y - p.y) * (b.x - p.x);
}

struct TexelSpan {
  int first = 0;
  int last = -1;
};

TexelSpan CoveredTexels(double a, double b, double c, int resolution) {
  const auto [low, high] = std::minmax({a, b, c});
  if (high < 0 || low > resolution) return {};
  const auto texel = [&](double x) {
    return static_cast<int>(std::clamp(x, 0.0, resolution - 1.0));
  };
  return {texel(std::floor(low)), texel(std::ceil(high))};
}

void FillTriangle(ShadowMask& mask, const MaskVertex& a, const MaskVertex& b, const MaskVertex& c) {
  const double area = EdgeFunction(a.texel, b.texel, c.texel);
  // Also stops non-finite corners before they are turned into texel indices.
  if (!std::isfinite(area) || std::abs(area) <= 1e-12) return;
  // Dividing by the signed area makes the weights positive inside for either winding.
  const double scale = 1 / area;
  const TexelSpan columns = CoveredTexels(a.texel.x, b.texel.x, c.texel.x, mask.resolution);
  const TexelSpan rows = CoveredTexels(a.texel.y, b.texel.y, c.texel.y, mask.resolution);
  for (int row = rows.first; row <= rows.last; ++row) {
    float* depths = &mask.depths[static_cast<std::size_t>(row) * mask.resolution];
    for (int column = columns.first; column <= columns.last; ++column) {
      const Point2 centre = {column + 0.5, row + 0.5};
      const double weight_a = EdgeFunction(b.texel, c.texel, centre) * scale;
      const double weight_b = EdgeFunction(c.texel, a.texel, centre) * scale;
      const double weight_c = EdgeFunction(a.texel, b.texel, centre) * scale;
      if (weight_a < 0 || weight_b < 0 || weight_c < 0) continue;
      const double inverse_depth =
          weight_a * a.inverse_depth + weight_b * b.inverse_depth + weight_c * c.inverse_depth;
      // Halfway in the image between corners at 1 m and 4 m the inverse depth is 0.625, so the
      // depth is 1.6 m, not 2.5 m.
      if (inverse_depth > 0 && 1 / inverse_depth < depths[column]) {
        depths[column] = static_cast<float>(1 / inverse_depth);
      }
    }
  }
}

}  // namespace

void ShadowMask::Reset(std::int32_t new_resolution) {
  resolution = std::max(new_resolution, 1);
  depths.assign(static_cast<std::size_t>(resolution) * resolution, kNoOccluder);
}

bool ShadowMask::Shadows(const LumaBeam& beam, const Point2& offset, double depth) const {
  const auto [x, y] = TexelAt(beam, offset, depth);
  // Written as a negation so that NaN coordinates also count as outside, before the casts below.
  if (!(x >= 0 && x < resolution && y >= 0 && y < resolution)) return false;
  const std::size_t texel = static_cast<std::size_t>(y) * resolution + static_cast<std::size_t>(x);
  return HitBeforeTarget(depths[texel], depth);
}

void RasteriseShadowTriangles(ShadowMask& mask, const LumaBeam& beam,
                              std::span<const ShadowTriangle> triangles, std::int32_t skip_tag) {
  if (!beam.valid || mask.resolution <= 0) return;
  for (const ShadowTriangle& triangle : triangles) {
    // Negative tags are never skipped, so the default `skip_tag` draws everything.
    if (triangle.tag >= 0 && triangle.tag == skip_tag) continue;
    const auto [corners, count] = ClipAndProject(mask, beam, triangle);
    for (int i = 1; i + 1 < count; ++i) FillTriangle(mask, corners[0], corners[i], corners[i + 1]);
  }
}

}  // namespace kavel
