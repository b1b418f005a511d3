/*
 * Answers ray queries by building a triangle scene from a polygon object's geometry and keeping it
 * until the object or its data changes. Init must succeed before a query can hit anything, as
 * queries without a scene return empty. Both queries translate triangle hits back to polygon
 * numbers.
 */
#include "host/render/ray_collider.h"

#include <algorithm>

#include "host/render/triangle_scene.h"
#include "host/system/faults.h"

namespace host {

GeRayCollider::GeRayCollider() = default;
GeRayCollider::~GeRayCollider() = default;

std::unique_ptr<GeRayCollider> GeRayCollider::Alloc() {
  if (FailsNow(Fault::kCollider)) return nullptr;
  return std::unique_ptr<GeRayCollider>(new GeRayCollider);
}

bool GeRayCollider::Init(const PolygonObject& object, bool force) {
  const std::uint32_t change_count = object.GetDirty(DIRTYFLAGS_DATA);
  if (scene_ != nullptr && !force && object_.Target() == &object && change_count == change_count_) {
    return true;
  }
  // Dropped first, so that a failure below leaves no old geometry to be hit.
  scene_.reset();
  const Vector* points = object.GetPointR();
  const CPolygon* polygons = object.GetPolygonR();
  if (points == nullptr || polygons == nullptr || object.GetPolygonCount() == 0) return false;
  TriangleSoup soup;
  soup.Reserve(object.GetPointCount(), object.GetPolygonCount());
  soup.AddMesh({points, points + object.GetPointCount()},
               {polygons, polygons + object.GetPolygonCount()}, Matrix());
  scene_ = TriangleScene::Build(std::move(soup));
  object_.SetLink(&object);
  change_count_ = change_count;
  return scene_ != nullptr;
}

std::optional<RayHit> GeRayCollider::FindNearest(const Ray& ray, double length) const {
  if (scene_ == nullptr) return std::nullopt;
  const std::optional<TriangleHit> hit = scene_->FindNearest(ray, {0, length});
  if (!hit) return std::nullopt;
  return RayHit{ray.At(hit->distance), hit->distance, hit->triangle->polygon};
}

std::vector<RayHit> GeRayCollider::FindAll(const Ray& ray, double length) const {
  std::vector<RayHit> hits;
  if (scene_ == nullptr) return hits;
  // Twice the length, so that the exact distance decides at the end of the ray.
  scene_->FindAny(ray, {0, 2 * length}, [&](const Triangle& triangle) {
    const double distance = triangle.DistanceAlong(ray);
    if (distance >= 0 && distance <= length) {
      hits.push_back({ray.At(distance), distance, triangle.polygon});
    }
    // False keeps the search going after a hit.
    return false;
  });
  // Sorting by polygon, then distance, lets unique keep the nearest hit of each polygon. As
  // (polygon, distance), the hits (3, 5), (1, 7), (3, 5) become (1, 7), (3, 5), and the last sort
  // puts polygon 3 first. That sort is stable, so hits at equal distance stay in polygon order.
  std::ranges::sort(hits, {},
                    [](const RayHit& hit) { return std::pair(hit.polygon, hit.distance); });
  const auto repeated = std::ranges::unique(hits, {}, &RayHit::polygon);
  hits.erase(repeated.begin(), repeated.end());
  std::ranges::stable_sort(hits, {}, &RayHit::distance);
  return hits;
}

}  // namespace host
