/*
 * Turns a UV point into a position on the card and a footprint, and has the sampler colour it.
 * Renders average several samples when the footprint is large; it is the larger of the one from
 * the UV derivative and one estimated from the ray hit. Views take a single sample on the viewport
 * layout. The estimate is withheld whenever the quad's edges do not reproduce the UV.
 */
#include "engine/card/card_shading.h"

#include <algorithm>
#include <cmath>

#include "engine/card/card_sampler.h"

namespace kavel {
namespace {

constexpr double kUvTolerance = 0.002;
constexpr double kLargestEstimate = 1e6;

// Wraps negatives upwards, so that the card repeats without mirroring: -0.25 gives 0.75, where
// std::fmod would give -0.25.
double Fraction(double value) {
  return value - std::floor(value);
}

CardPoint ToCardPoint(const CardLayout& layout, const CardUv& uv, bool viewport) {
  const double size = std::max(uv.derivative.x * layout.width, uv.derivative.y * layout.height);
  return {Fraction(uv.point.x) * layout.width, Fraction(uv.point.y) * layout.height,
          ClampCardFootprint(size, viewport)};
}

// An offset on a quad, in lengths of one of its edges.
double Along(const Vector3D& offset, const Vector3D& edge) {
  return Dot(offset, edge) / SquaredLength(edge);
}

// The second line subtracts from 1 because v is 1 at `a` and falls to 0 at `d`.
bool ReproducesUv(const CardSurfaceHit& hit, const Point2& uv) {
  const Vector3D offset = hit.point - hit.a;
  return std::abs(Along(offset, hit.b - hit.a) - Fraction(uv.x)) <= kUvTolerance &&
         std::abs(1 - Along(offset, hit.d - hit.a) - Fraction(uv.y)) <= kUvTolerance;
}

}  // namespace

std::optional<double> EstimateCardFootprint(const CardLayout& layout, const Point2& uv,
                                            const CardSurfaceHit& hit) {
  const Vector3D u_edge = hit.b - hit.a;
  const Vector3D v_edge = hit.d - hit.a;
  const double distance = Length(hit.point - hit.ray_start);
  // Negated as a whole, so that NaN lengths are refused too.
  if (!(distance > 1e-6 && SquaredLength(u_edge) > 1e-12 && SquaredLength(v_edge) > 1e-12)) {
    return std::nullopt;
  }
  if (!ReproducesUv(hit, uv)) return std::nullopt;

  const Vector3D ray = (hit.point - hit.ray_start) * (1 / distance);
  const Vector3D normal = Cross(u_edge, v_edge);
  if (Dot(ray, normal) == 0) return std::nullopt;
  // The helper axis must not be parallel to the ray, or the cross product would vanish and
  // Length(side) below would be 0.
  const Vector3D across = Cross(ray, std::abs(ray.y) < 0.9 ? Vector3D{0, 1, 0} : Vector3D{1, 0, 0});
  double footprint = 0;
  for (const Vector3D& side : {across, Cross(ray, across)}) {
    // Shift the ray sideways by one pixel, and follow it back onto the quad's plane.
    const Vector3D shift = side * (hit.pixel_size / Length(side));
    // Moving back along the ray cancels the shift's part along the normal. The offset grows with
    // the slant: at 60 degrees from the normal, a pixel covers twice its size.
    const Vector3D offset = shift - ray * (Dot(shift, normal) / Dot(ray, normal));
    footprint = std::max({footprint, std::abs(Along(offset, u_edge)) * layout.width,
                          std::abs(Along(offset, v_edge)) * layout.height});
  }
  if (footprint > 0 && footprint < kLargestEstimate) return footprint;
  return std::nullopt;
}

Rgb ShadeCardInRender(const BuiltTestCard& card, const CardUv& uv, std::optional<double> estimate) {
  CardPoint at = ToCardPoint(card.layout, uv, /*viewport=*/false);
  // ToCardPoint has already clamped its footprint to 8 at most. The estimate is not clamped, and
  // can exceed that so that SampleCardSupersampled averages.
  at.footprint = std::max(at.footprint, estimate.value_or(0));
  return SampleCardSupersampled(card, at);
}

Rgb ShadeCardInViewport(const BuiltTestCard& card, const CardUv& uv) {
  return SampleCardPoint(card, ViewportCardLayout(card.layout),
                         ToCardPoint(card.layout, uv, /*viewport=*/true));
}

}  // namespace kavel
