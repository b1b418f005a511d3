// A projector's beam, prepared for testing many points and boxes. Lengths are in metres, Z up.
// Plain values; thread-safe.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "engine/beam/photometry.h"

namespace kavel {

// Axis-aligned. Empty until a point is added.
struct BoundingBox {
  Vector3D min = {1e300, 1e300, 1e300};
  Vector3D max = {-1e300, -1e300, -1e300};

  void Add(const Vector3D& p) {
    min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
  }
  BoundingBox Grown(double margin) const {
    const Vector3D step = {margin, margin, margin};
    return {min - step, max + step};
  }

  friend bool operator==(const BoundingBox&, const BoundingBox&) = default;
};

// In its own frame the beam runs along -Z, so a point's depth is -z.
struct LumaBeam {
  bool valid = false;  // an invalid beam lights and touches nothing
  Matrix4x4 world_to_beam;
  Vector3D origin;
  // The picture's centre, per metre of depth.
  double shift_u = 0;
  double shift_v = 0;
  // The section that the flux spreads over: its size at the lens and its growth per metre.
  double aperture = 0;
  double width_slope = 0;
  double height_base = 0;
  double height_slope = 0;
  // The pinhole picture, which decides what is inside the beam.
  double width_per_depth = 0;
  double height_per_depth = 0;
  double lumens = 0;

  // Conservative: false only if the beam cannot reach the convex hull of the points, or the box.
  bool MayTouchPoints(std::span<const Vector3D> points) const;
  bool MayTouchBox(const BoundingBox& box) const;
};

// A point nearer to the plane of the lens than this is not lit.
inline constexpr double kNearestLitDepth = 1e-6;

// Throws std::runtime_error if the source's frame is singular.
LumaBeam MakeLumaBeam(const ProjectorLightSource& source);

// Changes whenever the beam lights something differently.
std::uint64_t HashLumaBeam(const LumaBeam& beam);

}  // namespace kavel
