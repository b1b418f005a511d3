#include "host/render/triangle_scene.h"

#include <sys/mman.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "host/render/embree.h"

namespace host {
namespace {

// Larger coordinates overflow Embree's single-precision arithmetic.
constexpr double kLargestCoordinate = 1e12;
// Relative errors of a distance in single and in double precision, with a margin.
constexpr double kFloatError = 1e-5;
constexpr double kDoubleError = 1e-10;

// The thread sanitizer cannot follow the uninstrumented threads that Embree builds on.
#ifdef HOST_THREAD_SANITIZER
constexpr const char* kDeviceSettings = "threads=1";
#else
constexpr const char* kDeviceSettings = "";
#endif

// Never released: scenes may be owned by a module's statics.
RTCDevice TheDevice() {
  static const RTCDevice device = rtcNewDevice(kDeviceSettings);
  return device;
}

bool IsUsable(const Vector& point) {
  return SquaredLength(point) < kLargestCoordinate * kLargestCoordinate;
}

// Embree reads a ray's origin and direction as groups of four floats. Reading a group that was
// written one by one stalls the processor until all earlier work is done.
void StoreAtOnce(void* group, const Vector& first, float fourth) {
  using Floats = float __attribute__((vector_size(4 * sizeof(float))));
  const Floats floats = {static_cast<float>(first.x), static_cast<float>(first.y),
                         static_cast<float>(first.z), fourth};
  std::memcpy(group, &floats, sizeof floats);
}

// Rays read a large mesh all over. Huge pages, where the system grants them, save most of the page
// faults and of the misses in address translation.
template <class T>
void ReserveInHugePages(std::vector<T>& values, std::size_t count) {
  constexpr std::size_t kHugePage = 2 << 20;
  values.reserve(count);
  void* start = values.data();
  std::size_t bytes = count * sizeof(T);
  if (std::align(kHugePage, kHugePage, start, bytes)) {
    madvise(start, bytes - bytes % kHugePage, MADV_HUGEPAGE);
  }
}

// Embree's primitives are quads, which halves its tree for a mesh of quads. It splits them from
// their second corner to their fourth. A quad has the index of its first triangle; at the index of
// its second one lies a primitive at the point `nowhere`, which is NaN, so that Embree ignores it.
std::array<std::uint32_t, 4> QuadAt(const std::vector<Triangle>& triangles, std::size_t index,
                                    std::uint32_t nowhere) {
  if (triangles[index].follows_first_half) return {nowhere, nowhere, nowhere, nowhere};
  const auto [a, b, c] = triangles[index].points;
  const bool whole = index + 1 < triangles.size() && triangles[index + 1].follows_first_half;
  return {b, c, whole ? triangles[index + 1].points[2] : a, a};
}

// A lack of memory is left as the error of the device.
void FillGeometry(RTCGeometry geometry, const TriangleSoup& soup, const Vector& centre) {
  using Point = std::array<float, 3>;
  using Quad = std::array<std::uint32_t, 4>;
  const auto nowhere = static_cast<std::uint32_t>(soup.points.size());
  auto* points = static_cast<Point*>(rtcSetNewGeometryBuffer(
      geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, sizeof(Point), nowhere + 1));
  auto* quads = static_cast<Quad*>(rtcSetNewGeometryBuffer(
      geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT4, sizeof(Quad), soup.triangles.size()));
  if (points == nullptr || quads == nullptr) return;
  for (std::size_t i = 0; i < soup.points.size(); ++i) {
    const Vector point = IsUsable(soup.points[i]) ? soup.points[i] - centre : Vector();
    for (int axis = 0; axis < 3; ++axis) points[i][axis] = static_cast<float>(point[axis]);
  }
  points[nowhere].fill(NAN);
  for (std::size_t i = 0; i < soup.triangles.size(); ++i) {
    quads[i] = QuadAt(soup.triangles, i, nowhere);
  }
}

}  // namespace

void TriangleSoup::Reserve(std::size_t point_count, std::size_t polygon_count) {
  ReserveInHugePages(points, point_count);
  ReserveInHugePages(triangles, 2 * polygon_count);
}

void TriangleSoup::AddMesh(std::span<const Vector> mesh_points, std::span<const CPolygon> polygons,
                           const Matrix& matrix) {
  const auto base = static_cast<std::uint32_t>(points.size());
  for (const Vector& point : mesh_points) points.push_back(matrix * point);
  const auto usable = [&](std::int32_t point) {
    return point >= 0 && point < std::ssize(mesh_points) && IsUsable(points[base + point]);
  };
  for (std::int32_t i = 0; i < std::ssize(polygons); ++i) {
    const auto [a, b, c, d] = polygons[i];
    if (!usable(a) || !usable(b) || !usable(c) || !usable(d)) continue;
    const std::size_t before = triangles.size();
    for (const bool second_half : {false, true}) {
      const std::array corners = {base + a, base + (second_half ? c : b),
                                  base + (second_half ? d : c)};
      const Vector& first = points[corners[0]];
      const Vector normal =
          Normalized(Cross(points[corners[1]] - first, points[corners[2]] - first));
      if (normal == Vector()) continue;
      const bool follows = triangles.size() > before;
      triangles.push_back({corners, meshes, i, second_half, follows, normal, Dot(first, normal)});
    }
  }
  ++meshes;
}

// One ray in Embree's terms. Embree hands the context to the filter, which casts it back.
struct TriangleScene::Query : RayContext {
  explicit Query(const TriangleScene& scene) : soup(scene.soup_) {}

  // False when the ray cannot hit anything, or is not finite. A distant origin is first moved up
  // to the scene, where rounding it does less harm. `margin` widens the span by that share.
  bool Aim(const TriangleScene& scene, const Ray& ray, const RaySpan& span, float margin,
           RTCRay& aimed) {
    Vector origin = ray.origin - scene.centre_;
    const double reach = 2 * scene.radius_;
    const double squared_speed = SquaredLength(ray.direction);
    if (scene.scene_ == nullptr || !(squared_speed > 0) || !IsUsable(ray.direction)) return false;
    if (!(SquaredLength(origin) <= reach * reach)) {
      skipped = -Dot(origin, ray.direction) / squared_speed - reach / std::sqrt(squared_speed);
      origin += ray.direction * skipped;
      if (!(SquaredLength(origin) <= 2 * reach * reach)) return false;
    }
    const double from = std::max(span.from - skipped, 0.0);
    const double to = span.to - skipped;
    if (!(from <= to)) return false;
    StoreAtOnce(&aimed.org_x, origin, static_cast<float>(from) * (1 - margin));
    StoreAtOnce(&aimed.dir_x, ray.direction, 0);
    aimed.tfar = static_cast<float>(to) * (1 + margin);
    aimed.mask = ~0u;
    aimed.id = aimed.flags = 0;
    return true;
  }

  const Triangle& TriangleOf(const RTCFilterFunctionNArguments& hit) const {
    const std::size_t first = RTCHitN_primID(hit.hit, 1, 0);
    // Rounding can put a hit on a lone triangle beyond the diagonal too.
    const bool beyond_diagonal = RTCHitN_u(hit.hit, 1, 0) + RTCHitN_v(hit.hit, 1, 0) > 1;
    const std::size_t index = std::min(first + beyond_diagonal, soup.triangles.size() - 1);
    const Triangle& triangle = soup.triangles[index];
    return triangle.follows_first_half == beyond_diagonal ? triangle : soup.triangles[first];
  }

  const TriangleSoup& soup;
  double skipped = 0;  // the distance by which the origin was moved
};

std::unique_ptr<TriangleScene> TriangleScene::Build(TriangleSoup soup) {
  std::unique_ptr<TriangleScene> scene(new TriangleScene(std::move(soup)));
  return scene->soup_.triangles.empty() || scene->Commit() ? std::move(scene) : nullptr;
}

TriangleScene::TriangleScene(TriangleSoup soup) : soup_(std::move(soup)) {
  // The mean, unlike the middle of the bounding box, stays where the detail is.
  const double share = 1.0 / static_cast<double>(soup_.triangles.size());
  for (const Triangle& each : soup_.triangles) centre_ += soup_.points[each.points[0]] * share;
  double squared_radius = 0;
  for (const Triangle& each : soup_.triangles) {
    for (const std::uint32_t point : each.points) {
      squared_radius = std::max(squared_radius, SquaredLength(soup_.points[point] - centre_));
    }
  }
  radius_ = std::sqrt(squared_radius);
}

TriangleScene::~TriangleScene() {
  if (scene_ != nullptr) rtcReleaseScene(scene_);
}

bool TriangleScene::Commit() {
  const RTCDevice device = TheDevice();
  if (device == nullptr) return false;
  const RTCGeometry geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_QUAD);
  FillGeometry(geometry, soup_, centre_);
  rtcCommitGeometry(geometry);

  scene_ = rtcNewScene(device);
  // Robust: no ray slips through between two triangles.
  rtcSetSceneFlags(scene_, RTC_SCENE_FLAG_ROBUST | kFilterForEachRay);
  rtcAttachGeometry(scene_, geometry);
  rtcReleaseGeometry(geometry);
  rtcCommitScene(scene_);
  return rtcGetDeviceError(device) == RTC_ERROR_NONE;
}

std::optional<TriangleHit> TriangleScene::FindNearest(const Ray& ray, const RaySpan& span) const {
  struct Nearest : Query {
    const Ray& ray;
    const RaySpan& span;
    std::optional<TriangleHit> best;

    bool IsBetter(const TriangleHit& hit) const {
      if (!best) return true;
      const double tie = kDoubleError * std::abs(best->distance);
      if (std::abs(hit.distance - best->distance) <= tie) return hit.triangle > best->triangle;
      return hit.distance < best->distance;
    }

    static void OnHit(const RTCFilterFunctionNArguments* found) {
      auto& self = *static_cast<Nearest*>(found->context);
      const Triangle& triangle = self.TriangleOf(*found);
      const TriangleHit hit = {&triangle, triangle.DistanceAlong(self.ray)};
      if (!(hit.distance >= self.span.from && hit.distance <= self.span.to)) {
        found->valid[0] = 0;
        return;
      }
      if (self.IsBetter(hit)) self.best = hit;
      // The search goes on a little behind the hit: single precision cannot order close surfaces.
      RTCRayN_tfar(found->ray, 1, 0) *= static_cast<float>(1 + kFloatError);
    }
  };
  Nearest query = {Query(*this), ray, span};
  RTCRayHit traced;
  if (!query.Aim(*this, ray, span, kFloatError, traced.ray)) return std::nullopt;
  traced.hit.geomID = RTC_INVALID_GEOMETRY_ID;
  FindNearestHit(scene_, query, Nearest::OnHit, traced);
  return query.best;
}

bool TriangleScene::FindAny(const Ray& ray, const RaySpan& span, void* state,
                            bool (*stop)(void*, const Triangle&)) const {
  struct Any : Query {
    void* state;
    bool (*stop)(void*, const Triangle&);

    static void OnHit(const RTCFilterFunctionNArguments* found) {
      const auto& self = *static_cast<Any*>(found->context);
      if (!self.stop(self.state, self.TriangleOf(*found))) found->valid[0] = 0;
    }
  };
  Any query = {Query(*this), state, stop};
  RTCRay traced;
  if (!query.Aim(*this, ray, span, 0, traced)) return false;
  FindAnyHit(scene_, query, Any::OnHit, traced);
  return traced.tfar < 0;
}

}  // namespace host
