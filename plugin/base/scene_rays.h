// Casts rays against everything that the editor shows except Sondes, keeping a collider for each
// mesh that a ray came near. World space, centimetres. Main thread.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>

#include "engine/beam/shadow_ray.h"
#include "engine/math/vector3d.h"
#include "host/render/ray_collider.h"
#include "host/viewport/view.h"
#include "plugin/base/visible_meshes.h"

namespace kavel {

struct SurfaceHit {
  host::Vector point;
  double distance = 0;                          // from the start of the ray
  const host::BaseObject* projector = nullptr;  // that the surface is part of
};

struct RayRules {
  // Slides let the ray pass, and so does the emitter except for its gate box.
  bool shadow_rules = false;
  const host::BaseObject* emitter = nullptr;
};

class SceneRays {
 public:
  // The nearest hit of a ray with a unit direction. A mesh without a collider is transparent.
  std::optional<SurfaceHit> CastRay(const host::BaseDocument* document, const host::Ray& ray,
                                    const RayRules& rules);
  // The surface that the view shows at the pixel.
  std::optional<SurfaceHit> FindSeen(const host::BaseDraw& view, Point2 pixel);
  void Clear();

 private:
  struct Entry {
    std::unique_ptr<host::GeRayCollider> collider;
    std::uint64_t source_hash = 0;  // of the document object that the mesh stands for
  };

  std::optional<SurfaceHit> HitMesh(const VisibleMesh& mesh, const host::Ray& ray,
                                    const RayRules& rules);
  // Null on failure; valid until the next call.
  const host::GeRayCollider* GetCollider(const host::PolygonObject& object);

  const host::BaseDocument* document_ = nullptr;  // compared only
  std::unordered_map<const host::BaseObject*, Entry> colliders_;
};

// The ray that tests for a shadow between two points, in their own units and axes.
ShadowRay OcclusionSegment(const host::Vector& from, const host::Vector& to);

}  // namespace kavel
