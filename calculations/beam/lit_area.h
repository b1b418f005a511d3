// Computes the surface area lit by a scene's projectors, in square metres. Lengths are in metres, Z
// up. Stateless; thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/beam/photometry.h"

namespace kavel {

// Triangles with an index outside `points` are ignored.
struct ReceiverMesh {
  std::vector<Vector3D> points;  // world space
  std::vector<std::array<std::int32_t, 3>> triangles;
};

struct LitAreaLimits {
  std::int32_t sampleBudget = 6000;         // distributed over the whole lit area
  std::int32_t triangleSampleCap = 400;     // per triangle
  std::int32_t visibilityQueryCap = 30000;  // further samples are assumed visible
};

struct LitArea {
  bool approximate = false;  // visibilityQueryCap was reached
  double litArea = 0;
};

// Overlapping beams are counted once. If `isBlocked` is set (it returns true when a point is
// occluded from a source), the occluded fraction is estimated by sampling; otherwise the area is
// exact. Throws std::runtime_error if a source's frame is not invertible.
LitArea ClipLitPolygons(std::span<const ProjectorLightSource> sources,
                        std::span<const ReceiverMesh> receivers,
                        const LightSourceFilter& isBlocked = {}, const LitAreaLimits& limits = {});

// A point is inside if a * x + b * y + c * z + d <= 0.
struct Plane {
  double a = 0, b = 0, c = 0, d = 0;
};

// Returns the part of the polygon inside all planes; empty if fewer than three vertices remain.
std::vector<Vector3D> ClipPolygonByPlanes(std::vector<Vector3D> polygon,
                                          std::span<const Plane> planes);

}  // namespace kavel
