/*
 * Builds a shortened ray between two points and judges its hits by distance and by what they
 * struck.
 */
#include "engine/beam/shadow_ray.h"

#include <algorithm>

namespace kavel {

ShadowRay MakeShadowRay(const Vector3D& from, const Vector3D& to, double minimum_length) {
  const Vector3D way = to - from;
  const double length = Length(way);
  // Also rejects coincident points and NaN, before the division by the length.
  if (!(length > 0) || minimum_length >= length) return {};
  const Vector3D direction = Vector3D::Divide(way, length);
  // Over 10 m the ray starts 0.01 m along and ignores hits from 9.98 m on, so it ends 0.01 m
  // before the target.
  return {.test = true,
          .origin = from + direction * (0.001 * length),
          .direction = direction,
          .length = length,
          .max_hit_distance = 0.998 * length};
}

bool ShadowRayBlockedAt(const ShadowRay& ray, double hit_distance) {
  return ray.test && hit_distance < ray.max_hit_distance;
}

bool CastsShadow(const OccluderHit& hit) {
  // On a gate only the slide face lets light through, whatever `of_emitter` says.
  return !(hit.is_gate ? hit.on_slide_face : hit.of_emitter);
}

bool HitBeforeTarget(double hit_distance, double target_distance) {
  return hit_distance < 1e9 && target_distance > 0 &&
         hit_distance < target_distance - std::max(0.02 * target_distance, 0.01);
}

}  // namespace kavel
