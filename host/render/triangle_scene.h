// Ray queries on a set of triangles. Embree finds the triangles in single precision; distances are
// then computed in doubles. Queries may run on many threads at once.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "host/scene/polygon_object.h"
#include "host/values/ray.h"

struct RTCSceneTy;

namespace host {

// A quad (a, b, c, d) is split into (a, b, c) and (a, c, d). One cache line, which every hit reads.
struct alignas(64) Triangle {
  std::array<std::uint32_t, 3> points;  // indices into TriangleSoup::points
  std::uint32_t mesh;                   // in the order of AddMesh
  std::int32_t polygon;
  bool second_half;
  bool follows_first_half;  // false where the first half has no area
  Vector normal;            // unit length
  double offset;            // of its plane from the origin, along the normal

  // To its plane; infinite or NaN for a parallel ray.
  double DistanceAlong(const Ray& ray) const {
    return (offset - Dot(ray.origin, normal)) / Dot(ray.direction, normal);
  }

  // This triangle's share of values given per polygon corner.
  std::array<Vector, 3> Pick(const Vector& a, const Vector& b, const Vector& c,
                             const Vector& d) const {
    return second_half ? std::array{a, c, d} : std::array{a, b, c};
  }
};

struct TriangleSoup {
  // Makes room for meshes with these totals.
  void Reserve(std::size_t point_count, std::size_t polygon_count);
  // Appends all points, transformed. Skips polygons with an index out of range, and triangles
  // without area or with a coordinate that is NaN or huge.
  void AddMesh(std::span<const Vector> mesh_points, std::span<const CPolygon> polygons,
               const Matrix& matrix);

  std::vector<Vector> points;
  std::vector<Triangle> triangles;
  std::uint32_t meshes = 0;
};

struct TriangleHit {
  const Triangle* triangle = nullptr;
  double distance = 0;
};

// The part of a ray that a query covers.
struct RaySpan {
  double from = 0;
  double to = 0;
};

class TriangleScene {
 public:
  // Null when the acceleration structure cannot be built.
  static std::unique_ptr<TriangleScene> Build(TriangleSoup soup);
  ~TriangleScene();
  TriangleScene(const TriangleScene&) = delete;
  TriangleScene& operator=(const TriangleScene&) = delete;

  const TriangleSoup& Soup() const { return soup_; }

  // Both sides count. Among coplanar triangles the one added last wins.
  std::optional<TriangleHit> FindNearest(const Ray& ray, const RaySpan& span) const;

  // Calls `stop(triangle)` for the triangles on the ray, in no order and possibly more than once,
  // until it returns true. Returns whether it did. The span's ends hold only to single precision.
  template <class Stop>
  bool FindAny(const Ray& ray, const RaySpan& span, Stop stop) const {
    return FindAny(ray, span, &stop, [](void* state, const Triangle& triangle) {
      return (*static_cast<Stop*>(state))(triangle);
    });
  }

 private:
  struct Query;

  explicit TriangleScene(TriangleSoup soup);
  bool Commit();
  bool FindAny(const Ray& ray, const RaySpan& span, void* state,
               bool (*stop)(void*, const Triangle&)) const;

  TriangleSoup soup_;
  // Embree's coordinates are relative to this, which keeps them small.
  Vector centre_;
  double radius_ = 0;
  RTCSceneTy* scene_ = nullptr;
};

}  // namespace host
