// Occlusion between a lit point and a light source: the ray to test, and which hits on it cast a
// shadow. Pure functions; safe on any thread.
#pragma once

#include "engine/math/vector3d.h"

namespace kavel {

// The way between two points without its ends, so that the surfaces there do not count.
struct ShadowRay {
  bool test = false;  // long enough to be tested
  Vector3D origin;
  Vector3D direction;           // unit
  double length = 0;            // between the two points
  double max_hit_distance = 0;  // from `origin`; a hit there or farther does not count
};

// Not to be tested when the points are no farther apart than `minimum_length`.
ShadowRay MakeShadowRay(const Vector3D& from, const Vector3D& to, double minimum_length);

bool ShadowRayBlockedAt(const ShadowRay& ray, double hit_distance);

struct OccluderHit {
  bool of_emitter = false;  // on the projector that emits the light
  bool is_gate = false;     // on its gate box
  bool on_slide_face = false;
};

// Whether the hit shadows the beam: the emitter itself and the slide in its gate do not.
bool NotOwnOrInherited(const OccluderHit& hit);

// Whether a hit lies clearly before a target, both in metres along one ray. 1e9 stands for no hit.
bool HitBeforeTarget(double hit_distance, double target_distance);

}  // namespace kavel
