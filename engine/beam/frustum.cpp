/*
 * Builds five inward-facing planes from the apex and the window's bounds, then rejects a box as
 * soon as one plane has all its corners on the outer side.
 */
#include "engine/beam/frustum.h"

#include <algorithm>

namespace kavel {
namespace {

constexpr double kNearDistance = 1e-8;

FrustumPlane PlaneThrough(const Vector3D& point, const Vector3D& inwards) {
  // A zero vector cannot be normalized; kept as it is, it gives a plane that rejects nothing.
  const Vector3D normal = SquaredLength(inwards) > 0 ? Vector3D::Normalized(inwards) : inwards;
  return {normal, -Dot(normal, point)};
}

}  // namespace

Frustum FrustumPlanes(const Vector3D& apex, const BeamFrame& frame, const ImageWindow& window,
                      double margin) {
  const auto& [forward, right, up] = frame;
  // With x from -1 to 1 and a margin of 0.1, this is 0.2, and the bounds become -1.2 and 1.2.
  const double wider = (window.x1 - window.x0) * margin;
  const double higher = (window.y1 - window.y0) * margin;
  return {FrustumPlane{forward, -kNearDistance - Dot(forward, apex)},
          PlaneThrough(apex, right - (window.x0 - wider) * forward),
          PlaneThrough(apex, -right + (window.x1 + wider) * forward),
          PlaneThrough(apex, up - (window.y0 - higher) * forward),
          PlaneThrough(apex, -up + (window.y1 + higher) * forward)};
}

bool BoxMayIntersectFrustum(const Frustum& frustum, const BoxCorners& corners) {
  return std::ranges::none_of(frustum, [&](const FrustumPlane& plane) {
    return std::ranges::all_of(corners, [&](const Vector3D& corner) {
      return Dot(plane.normal, corner) + plane.offset < 0;
    });
  });
}

}  // namespace kavel
