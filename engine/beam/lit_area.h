// How much surface the projectors of a scene light, in square metres. Metres, Z up. Keeps no
// state; safe on any thread.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/beam/photometry.h"

namespace kavel {

// Triangles with an index outside `points` do not count.
struct ReceiverMesh {
  std::vector<Vector3D> points;  // in the world
  std::vector<std::array<std::int32_t, 3>> triangles;
};

struct LitAreaLimits {
  std::int32_t sampleBudget = 6000;         // shared out over the whole lit area
  std::int32_t triangleSampleCap = 400;     // for one triangle
  std::int32_t visibilityQueryCap = 30000;  // beyond it, what is left counts as visible
};

struct LitArea {
  bool approximate = false;  // the last limit was reached
  double litArea = 0;
};

// What several projectors light counts once. With `isBlocked`, which answers whether something
// hides a point from a source, the hidden share is estimated from samples; without it the area is
// exact. Throws std::runtime_error for a source whose frame has no inverse.
LitArea ClipLitPolygons(std::span<const ProjectorLightSource> sources,
                        std::span<const ReceiverMesh> receivers,
                        const LightSourceFilter& isBlocked = {}, const LitAreaLimits& limits = {});

// The points p with a * x + b * y + c * z + d <= 0 lie inside.
struct Plane {
  double a = 0, b = 0, c = 0, d = 0;
};

// The part of a polygon inside all planes; empty when less than a triangle is left.
std::vector<Vector3D> ClipPolygonByPlanes(std::vector<Vector3D> polygon,
                                          std::span<const Plane> planes);

}  // namespace kavel
