/*
 * Measures the illuminance at a point and keeps the result as the current reading. MeasureAt
 * converts the point to the engine's frame, sums the light of the projectors there and lists what
 * each contributes. When occlusion counts, the sum asks a filter for each source, which casts a
 * shadow ray through the cached scene rays.
 */
#include "plugin/illuminance/lux_measure.h"

#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/projector/projector.h"

namespace kavel {

void LuxMeasure::MeasureAt(const host::BaseDocument* document, const host::Vector& point,
                           bool occlusion) {
  if (document == nullptr) return;
  const LitProjectors projectors = CollectLitProjectorSources(document);
  const Vector3D at = ToDreulPoint(point);
  const IlluminanceSum sum = SumIlluminanceAtPoint(
      projectors.sources, at,
      occlusion ? OcclusionFilter(document, projectors) : LightSourceFilter());

  // Starts a new reading with an empty list, to which the loop then appends.
  reading_ = {.total_lux = sum.total};
  for (const LightContribution& light : sum.contributions) {
    // The same index is used for objects and sources, so both lists must keep the same order.
    const host::BaseObject& projector = *projectors.objects[light.index];
    const std::int32_t columns = Get(projector.Data(), COMPUTED_MATRIX_WIDTH);
    reading_.contributions.push_back(
        {.name = ToStdString(projector.GetName()),
         .lux = light.lux,
         .distance_cm = light.distance * kHostUnitsPerMetre,
         .mm_per_px = PixelSizeMmAtPoint(projectors.sources[light.index], at, columns)});
  }
}

bool LuxMeasure::IsSegmentOccluded(const host::BaseDocument* document, const host::Vector& from,
                                   const host::Vector& to, const host::BaseObject* emitter) {
  const ShadowRay ray = OcclusionSegment(from, to);
  // A segment that calls for no test counts as unblocked, as does a ray that hits nothing.
  if (!ray.test) return false;
  const std::optional<SurfaceHit> hit =
      rays_.CastRay(document, {ToHostVector(ray.origin), ToHostVector(ray.direction)},
                    {.shadow_rules = true, .emitter = emitter});
  return hit && ShadowRayBlockedAt(ray, hit->distance);
}

LightSourceFilter LuxMeasure::OcclusionFilter(const host::BaseDocument* document,
                                              const LitProjectors& projectors) {
  // Captures the projectors by reference, so the filter must not outlive them. The emitter is
  // passed on so that its own body does not block its beam.
  return [this, document, &projectors](std::int64_t index, const ProjectorLightSource& source,
                                       const Vector3D& point) {
    return IsSegmentOccluded(document, FromDreulPoint(source.cone_world.Translation()),
                             FromDreulPoint(point), projectors.objects[index]);
  };
}

void LuxMeasure::Clear() {
  rays_.Clear();
  reading_ = {};
}

}  // namespace kavel
