// The pyramid that a camera sees, and a quick test of boxes against it. Metres; either handedness.
// Pure functions; thread-safe.
#pragma once

#include <array>

#include "engine/beam/beam_frame.h"
#include "engine/beam/projector_camera.h"
#include "engine/math/vector3d.h"

namespace kavel {

// A point p is on the inner side when normal . p + offset >= 0.
struct FrustumPlane {
  Vector3D normal;
  double offset = 0;

  friend bool operator==(const FrustumPlane&, const FrustumPlane&) = default;
};

// Near, left, right, bottom, top. There is no far plane.
using Frustum = std::array<FrustumPlane, 5>;

using BoxCorners = std::array<Vector3D, 8>;

// The window's x runs along the frame's right vector and its y along the up vector. `margin` widens
// it on every side, as a fraction of its size. The apex itself is outside. Axes of length 0 give
// degenerate planes.
Frustum FrustumPlanes(const Vector3D& apex, const BeamFrame& frame, const ImageWindow& window,
                      double margin = 0);

// Conservative: false only when all corners are outside one plane, so a box that passes close to an
// edge of the frustum may be reported too.
bool BoxMayIntersectFrustum(const Frustum& frustum, const BoxCorners& corners);

}  // namespace kavel
