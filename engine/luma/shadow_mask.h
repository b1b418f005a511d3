// A depth image of what blocks one beam. Lengths are in metres, Z up. Any thread; one writer at a
// time.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/luma/luma_beam.h"

namespace kavel {

// A square of texels over the beam's picture and a margin around it.
struct ShadowMask {
  static constexpr float kNoOccluder = 1e9;

  std::int32_t resolution = 0;
  std::vector<float> depths;  // of the nearest occluder, row by row

  // Empties the mask. It keeps at least one texel.
  void Reset(std::int32_t new_resolution);

  // The place of a point that lies `offset` from the picture's centre at that depth.
  Point2 TexelAt(const LumaBeam& beam, const Point2& offset, double depth) const {
    constexpr double kCoverage = 1.25;  // in picture sizes
    const auto along = [&](double distance, double size_per_depth) {
      return (distance / (std::max(1e-9, size_per_depth) * kCoverage * depth) + 0.5) * resolution;
    };
    return {along(offset.x, beam.width_per_depth), along(offset.y, beam.height_per_depth)};
  }

  // Whether an occluder lies clearly in front of that point. False outside the mask.
  bool Shadows(const LumaBeam& beam, const Point2& offset, double depth) const;
};

struct ShadowTriangle {
  static constexpr std::int32_t kNoTag = -1;

  std::array<Vector3D, 3> vertices;
  std::int32_t tag = kNoTag;
};

// Draws the triangles into the mask, except those tagged with `skip_tag`. What is nearer to the
// lens than 2 cm is cut off.
void RasteriseShadowTriangles(ShadowMask& mask, const LumaBeam& beam,
                              std::span<const ShadowTriangle> triangles,
                              std::int32_t skip_tag = ShadowTriangle::kNoTag);

}  // namespace kavel
