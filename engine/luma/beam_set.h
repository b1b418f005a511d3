// The illuminance that a scene's beams put on a point, shadows included. Lengths are in metres, Z
// up. Thread-safe while nobody changes the beams or their masks.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/luma/shadow_mask.h"

namespace kavel {

struct LumaBeamSet {
  std::vector<LumaBeam> beams;
  // One per beam; not owned. A beam whose mask is null or missing casts no shadows.
  std::vector<const ShadowMask*> masks = {};
};

// Replaces `indices` with those of the beams that may touch the box, in beam order.
void BeamsTouchingBox(const LumaBeamSet& set, const BoundingBox& box,
                      std::vector<std::int32_t>& indices);

// The sum over all beams, in lux.
double LumaLuxAtPoint(const LumaBeamSet& set, const Vector3D& point);
// The sum over the listed beams. Indices that are out of range are skipped.
double LumaLuxAtPoint(const LumaBeamSet& set, const Vector3D& point,
                      std::span<const std::int32_t> indices);

}  // namespace kavel
