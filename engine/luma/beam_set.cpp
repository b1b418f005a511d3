/*
 * Adds up the light that beams put on a point. BeamsTouchingBox picks the candidate beams for a
 * region, and the indexed LumaLuxAtPoint then sums just those, each through LuxOfBeam. The list
 * holds positions in set.beams, so it must be rebuilt when the beams change.
 */
#include "engine/luma/beam_set.h"

#include <cmath>

#include "engine/optics/illuminance.h"

namespace kavel {
namespace {

// The comparisons are written so that NaN falls outside the beam.
double LuxOfBeam(const LumaBeamSet& set, std::size_t index, const Vector3D& point) {
  const LumaBeam& beam = set.beams[index];
  const auto [x, y, z] = beam.world_to_beam.TransformPoint(point);
  if (!beam.valid || !(z < -kNearestLitDepth)) return 0;
  const double depth = -z;
  // Measured from the picture's centre, which lies at depth * shift: with shift_u 0.1 and depth 5,
  // x = 0.7 gives an offset of 0.2.
  const Point2 offset = {x + z * beam.shift_u, y + z * beam.shift_v};
  if (!(std::abs(offset.x) <= 0.5 * beam.width_per_depth * depth &&
        std::abs(offset.y) <= 0.5 * beam.height_per_depth * depth)) {
    return 0;
  }
  // The flux spreads over a section that starts at the lens's aperture, not over the pinhole
  // picture tested above. A negative slope can shrink it to nothing: 0.1 - 0.01 * 10 = 0.
  const double width = beam.aperture + beam.width_slope * depth;
  const double height = beam.height_base + beam.height_slope * depth;
  if (!(width > 0 && height > 0 && beam.lumens > 0)) return 0;
  const ShadowMask* mask = index < set.masks.size() ? set.masks[index] : nullptr;
  if (mask != nullptr && mask->Shadows(beam, offset, depth)) return 0;
  return LuxOnArea(beam.lumens, width * height);
}

}  // namespace

void BeamsTouchingBox(const LumaBeamSet& set, const BoundingBox& box,
                      std::vector<std::int32_t>& indices) {
  indices.clear();
  for (std::int32_t i = 0; i < std::ssize(set.beams); ++i) {
    if (set.beams[i].MayTouchBox(box)) indices.push_back(i);
  }
}

double LumaLuxAtPoint(const LumaBeamSet& set, const Vector3D& point) {
  double lux = 0;
  for (std::size_t i = 0; i < set.beams.size(); ++i) lux += LuxOfBeam(set, i, point);
  return lux;
}

double LumaLuxAtPoint(const LumaBeamSet& set, const Vector3D& point,
                      std::span<const std::int32_t> indices) {
  double lux = 0;
  for (const std::int32_t i : indices) {
    if (i >= 0 && i < std::ssize(set.beams)) lux += LuxOfBeam(set, i, point);
  }
  return lux;
}

}  // namespace kavel
