/*
 * Finds the nearest surface along a world-space ray by trying each visible mesh. FindSeen turns a
 * pixel into such a ray and passes it to CastRay, which calls HitMesh for each mesh. HitMesh moves
 * the ray into object space and applies the cheap box and shadow tests before it asks GetCollider
 * for a collider. Colliders are kept between calls by object address, and are dropped when a ray
 * is cast into another document.
 */
#include "plugin/base/scene_rays.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/change_hash.h"
#include "plugin/base/host_values.h"
#include "plugin/base/projector_links.h"

namespace kavel {
namespace {

constexpr std::size_t kMostColliders = 512;
constexpr double kRayLength = 1e20;
constexpr double kShortestDirection = 1e-9;
constexpr double kShortestSegment = 1e-6;

// Nullopt if the mesh is scaled to nothing or the direction degenerates.
std::optional<host::Ray> RayInObjectSpace(const host::Matrix& world, const host::Ray& ray) {
  // The triple product is the determinant of the axes. Zero, subnormal, infinite and NaN values
  // are all refused before the matrix is inverted.
  if (!std::isnormal(Dot(world.v1, Cross(world.v2, world.v3)))) return std::nullopt;
  const host::Matrix inverse = Inverse(world);
  const host::Vector direction = TransformDirection(inverse, ray.direction);
  const double length = Length(direction);
  // The comparison is negated so that a NaN length is refused too.
  if (!(length > kShortestDirection)) return std::nullopt;
  return host::Ray{inverse * ray.origin, direction * (1 / length)};
}

// Conservative: an axis that gives NaN rules nothing out.
bool MayHitBox(const host::BaseObject& object, const host::Ray& ray) {
  const host::Vector to_middle = object.GetMp() - ray.origin;
  const host::Vector radius = object.GetRad();
  if (radius == host::Vector()) return true;  // the box was never computed
  // Widens the box a little, so that rounding cannot lose a flat mesh or a ray that grazes an
  // edge.
  const double margin = 1e-6 * (Length(radius) + Length(to_middle));
  double enter = 0;
  double leave = kRayLength;
  for (int axis = 0; axis < 3; ++axis) {
    // With the sign of the direction, the first quotient is the entry and the second the exit,
    // whichever way the ray runs. Ignoring the margin, a middle at -10, a radius of 2 and a
    // direction of -1 give 8 and 12.
    const double reach = std::copysign(radius[axis] + margin, ray.direction[axis]);
    // A direction of 0 on this axis gives infinities: outside the box both have the same sign and
    // the ray misses, inside they leave the range as it was. fmax and fmin ignore a NaN.
    enter = std::fmax(enter, (to_middle[axis] - reach) / ray.direction[axis]);
    leave = std::fmin(leave, (to_middle[axis] + reach) / ray.direction[axis]);
  }
  return enter <= leave;
}

// Climbs through parents and from a cache to its generator, so parts inside a projector's cache
// count as below it. A null ancestor gives false.
bool IsAtOrBelow(const host::BaseObject* object, const host::BaseObject* ancestor) {
  while (object != nullptr && object != ancestor) object = object->GetUpOrGenerator();
  return object != nullptr;
}

std::uint64_t HashSource(const host::BaseObject& mesh) {
  const host::BaseObject& source = SourceOf(mesh);
  return ChangeHash()
      .Mix(HashObjectIdentity(&source))
      .Mix(
          source.GetDirty(host::DIRTYFLAGS_MATRIX | host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_CACHE))
      .Value();
}

std::optional<host::RayHit> NearestBesideSlide(const host::GeRayCollider& collider,
                                               const host::Ray& ray,
                                               const host::SelectionTag& slide) {
  // The nearest hit is not enough here: a ray that passes through the slide can still meet another
  // face of the gate box.
  for (const host::RayHit& hit : collider.FindAll(ray, kRayLength)) {
    if (CastsShadow({.is_gate = true, .on_slide_face = slide.IsSelected(hit.polygon)})) {
      return hit;
    }
  }
  return std::nullopt;
}

}  // namespace

std::optional<SurfaceHit> SceneRays::CastRay(const host::BaseDocument* document,
                                             const host::Ray& ray, const RayRules& rules) {
  if (document == nullptr) return std::nullopt;
  // The keys are addresses, so colliders from another document must not be found by chance.
  if (std::exchange(document_, document) != document) colliders_.clear();
  std::optional<SurfaceHit> nearest;
  ForEachVisibleMesh(document, {}, [&](const VisibleMesh& mesh) {
    const std::optional<SurfaceHit> hit = HitMesh(mesh, ray, rules);
    // At equal distances the mesh that was visited first is kept.
    if (hit && (!nearest || hit->distance < nearest->distance)) nearest = hit;
  });
  return nearest;
}

std::optional<SurfaceHit> SceneRays::FindSeen(const host::BaseDraw& view, Point2 pixel) {
  // A parallel view also shows what is behind its camera.
  constexpr double kParallelStart = -1e6;
  const host::Projection projection = view.GetProjection();
  const auto at_depth = [&](double depth) {
    return projection.ScreenToWorld({pixel.x, pixel.y, depth});
  };
  // Two depths at the same pixel give the viewing direction in parallel and perspective views
  // alike.
  const host::Vector direction = at_depth(1000) - at_depth(0);
  if (!(Length(direction) >= 1e-9)) return std::nullopt;
  const double start =
      projection.IsParallel() ? kParallelStart : host::NearClippingOf(view.GetUsedCamera());
  return CastRay(&view.GetDocument(), {at_depth(start), Normalized(direction)}, {});
}

std::optional<SurfaceHit> SceneRays::HitMesh(const VisibleMesh& mesh, const host::Ray& ray,
                                             const RayRules& rules) {
  const std::optional<host::Ray> local = RayInObjectSpace(mesh.world, ray);
  if (!local || !MayHitBox(*mesh.object, *local)) return std::nullopt;
  const host::SelectionTag* slide = rules.shadow_rules ? FindSlideSelection(*mesh.object) : nullptr;
  // Decides for the mesh as a whole; the slide's own faces are left to NearestBesideSlide.
  if (rules.shadow_rules && !CastsShadow({.of_emitter = IsAtOrBelow(mesh.object, rules.emitter),
                                          .is_gate = slide != nullptr})) {
    return std::nullopt;
  }
  const host::GeRayCollider* collider = GetCollider(*mesh.object);
  if (collider == nullptr) return std::nullopt;
  const std::optional<host::RayHit> hit = slide != nullptr
                                              ? NearestBesideSlide(*collider, *local, *slide)
                                              : collider->FindNearest(*local, kRayLength);
  if (!hit) return std::nullopt;
  const host::Vector point = mesh.world * hit->position;
  // The distance is measured in world space because the local ray runs in object units: on a mesh
  // scaled by 2, a hit 10 away would be only 5 along it.
  return SurfaceHit{point, Length(point - ray.origin), mesh.projector};
}

const host::GeRayCollider* SceneRays::GetCollider(const host::PolygonObject& object) {
  // Empties the whole cache once it holds more than the limit. This has to come before the lookup,
  // since it would invalidate `entry`; it also ends the life of colliders returned earlier.
  if (colliders_.size() > kMostColliders) colliders_.clear();
  Entry& entry = colliders_[&object];
  if (entry.collider == nullptr) entry.collider = host::GeRayCollider::Alloc();
  // The entry stays without a collider, so the next call tries the allocation again.
  if (entry.collider == nullptr) return nullptr;
  // After a rebuild, another mesh can stand at the same address with the same change counts.
  const std::uint64_t source_hash = HashSource(object);
  // Forces Init when the mesh now stands for another object or its source has changed. A new entry
  // starts with hash 0, so its first Init is normally forced as well.
  const bool force = std::exchange(entry.source_hash, source_hash) != source_hash;
  return entry.collider->Init(object, force) ? entry.collider.get() : nullptr;
}

void SceneRays::Clear() {
  document_ = nullptr;
  colliders_.clear();
}

ShadowRay OcclusionSegment(const host::Vector& from, const host::Vector& to) {
  return MakeShadowRay(ToVector3D(from), ToVector3D(to), kShortestSegment);
}

}  // namespace kavel
