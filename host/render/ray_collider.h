// Ray casts against one polygon object, in its own space. Both sides of a polygon count. Queries
// may run on many threads at once, but not during Init.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "host/scene/polygon_object.h"
#include "host/values/ray.h"

namespace host {

class TriangleScene;

struct RayHit {
  Vector position;
  double distance = 0;  // from the ray's origin, in lengths of its direction
  std::int32_t polygon = 0;
};

class GeRayCollider {
 public:
  // Null when allocation fails.
  static std::unique_ptr<GeRayCollider> Alloc();
  ~GeRayCollider();

  // Copies the geometry, unless `object` is the same as last time, its data has not changed and
  // `force` is off. Returns false when it has no polygons; nothing is hit then.
  [[nodiscard]] bool Init(const PolygonObject& object, bool force = false);

  std::optional<RayHit> FindNearest(const Ray& ray, double length) const;
  // Nearest first, at most one for each polygon.
  std::vector<RayHit> FindAll(const Ray& ray, double length) const;

 private:
  GeRayCollider();

  BaseLink object_;
  std::uint32_t change_count_ = 0;
  std::unique_ptr<TriangleScene> scene_;
  LiveCount live_{"GeRayCollider"};
};

}  // namespace host
