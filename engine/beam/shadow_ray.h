// Occlusion between a lit point and a light source: the ray to test, and which of its hits cast a
// shadow. Pure functions; thread-safe.
#pragma once

#include "engine/math/vector3d.h"

namespace kavel {

// The segment between two points, shortened at both ends so that it misses the surfaces there.
struct ShadowRay {
  bool test = false;  // long enough to be tested
  Vector3D origin;
  Vector3D direction;           // unit vector
  double length = 0;            // distance between the two points
  double max_hit_distance = 0;  // from `origin`; hits at or beyond it are ignored
};

// `test` is false if the points are at most `minimum_length` apart.
ShadowRay MakeShadowRay(const Vector3D& from, const Vector3D& to, double minimum_length);

bool ShadowRayBlockedAt(const ShadowRay& ray, double hit_distance);

struct OccluderHit {
  bool of_emitter = false;  // the hit is on the emitting projector
  bool is_gate = false;     // the hit is on its gate box
  bool on_slide_face = false;
};

// Returns true if the hit casts a shadow. The emitter and the slide in its gate do not.
bool CastsShadow(const OccluderHit& hit);

// Returns true if a hit lies clearly in front of the target. Both distances are in metres along the
// same ray; 1e9 means no hit.
bool HitBeforeTarget(double hit_distance, double target_distance);

}  // namespace kavel
