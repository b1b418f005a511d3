/*
 * Builds the open box of a beam in a frame with the lens at the origin and x along the beam, then
 * turns it into the object's frame. With four usable corners, slide and picture are sorted by
 * angle as seen from the lens and joined by triangles; otherwise MakeOpenBoxShell supplies the
 * walls. The slide is added last in both cases, and its face index and texture coordinates depend
 * on that.
 */
#include "engine/geometry/open_box_mesh.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "engine/geometry/open_box_shell.h"
#include "engine/math/unit_vector.h"

namespace kavel {
namespace {

// The least distance along the view axis; it keeps the division in SortedByAngle well defined.
constexpr double kInFront = 1e-9;

// A corner at the lens itself counts as not given.
bool IsSet(const Vector3D& corner) {
  return std::fabs(corner.x) + std::fabs(corner.y) + std::fabs(corner.z) >= 1e-9;
}

// The corners must be finite even if they are disabled.
bool IsUsable(const OpenBoxParams& p) {
  for (const double x : {p.width, p.height, p.depth, p.shiftX, p.shiftY, p.cornerScale}) {
    if (!std::isfinite(x)) return false;
  }
  for (const Vector3D& corner : p.corners) {
    if (!std::isfinite(Length(corner))) return false;
  }
  return p.width > 0 && p.height > 0 && p.depth > 0;
}

// Scaling depth and shift along with the size moves the slide along its own rays, so it looks the
// same from the lens.
Gate SlideOf(const OpenBoxParams& p, double scale) {
  return {scale * p.width, scale * p.height, scale * p.depth, scale * p.shiftX, scale * p.shiftY};
}

// A corner's angle around the slide's centre, as seen from the lens.
struct SeenCorner {
  std::int32_t index = 0;
  double angle = 0;
};
using SeenRing = std::array<SeenCorner, 4>;

// Returns the mean direction from the lens to the picture's corners.
std::optional<Vector3D> ViewAxis(std::span<const Vector3D> picture) {
  Vector3D sum;
  for (const Vector3D& corner : picture) {
    const auto way = UnitVector(corner, 1e-12);
    if (!way) return std::nullopt;
    sum = sum + *way;
  }
  // Fails if the directions cancel out and leave no axis.
  return UnitVector(sum, 1e-9);
}

// Sorts the slide (points 0 to 3) and the picture (4 to 7) by angle. Returns nullopt unless all
// points are in front of the lens.
std::optional<std::pair<SeenRing, SeenRing>> SortedByAngle(std::span<const Vector3D> points) {
  const auto axis = ViewAxis(points.subspan(4));
  if (!axis) return std::nullopt;
  // The helper must not be nearly parallel to the axis, or nothing would remain after the
  // projection and e1 would be empty.
  const Vector3D r = std::fabs(axis->x) < 0.9 ? Vector3D{1, 0, 0} : Vector3D{0, 1, 0};
  const auto e1 = UnitVector(r - Dot(r, *axis) * *axis, 1e-12);
  const Vector3D e2 = Cross(*axis, *e1);

  std::array<Point2, 8> seen;
  Point2 centre;
  for (int i = 0; i < 8; ++i) {
    const double along = Dot(points[i], *axis);
    if (!(along > kInFront)) return std::nullopt;
    // Dividing by the distance projects slide and picture onto one plane, which makes their angles
    // comparable.
    seen[i] = {Dot(points[i], *e1) / along, Dot(points[i], e2) / along};
    if (i < 4) centre = {centre.x + seen[i].x / 4, centre.y + seen[i].y / 4};
  }
  std::pair<SeenRing, SeenRing> rings;
  for (int i = 0; i < 8; ++i) {
    SeenRing& ring = i < 4 ? rings.first : rings.second;
    ring[i % 4] = {i, std::atan2(seen[i].y - centre.y, seen[i].x - centre.x)};
  }
  std::ranges::stable_sort(rings.first, {}, &SeenCorner::angle);
  std::ranges::stable_sort(rings.second, {}, &SeenCorner::angle);
  return rings;
}

// Triangulates between the rings by walking both at once, always taking the next corner by angle.
void AppendZippedWalls(const SeenRing& near, const SeenRing& far, PolyMesh& polys) {
  // Indices past the ring's end wrap with a full turn added, so angles keep rising. Index 5 is
  // corner 1 plus 2 pi.
  const auto angle_at = [](const SeenRing& ring, int i) {
    return ring[i % 4].angle + 2 * std::numbers::pi * (i / 4);
  };
  // Starts at the first far corner that is not before the first near one. If all four are before
  // it, this is 4, which wraps to corner 0 one turn later.
  const int first = static_cast<int>(std::ranges::count_if(
      far, [&](const SeenCorner& corner) { return corner.angle < near[0].angle; }));
  int n = 0;
  int f = 0;
  // Each step advances one ring by one corner, so four and four steps give eight triangles and
  // close the loop.
  while (n < 4 || f < 4) {
    const std::int32_t a = near[n % 4].index;
    const std::int32_t b = far[(first + f) % 4].index;
    const bool far_advances =
        n == 4 || (f < 4 && angle_at(far, first + f + 1) < angle_at(near, n + 1));
    const std::int32_t c = far_advances ? far[(first + ++f) % 4].index : near[++n % 4].index;
    polys.faces.push_back({a, b, c, c});
  }
}

// Orients every face away from the lens.
void TurnOutward(PolyMesh& polys) {
  for (PolyMesh::Face& face : polys.faces) {
    const Vector3D& a = polys.points[face[0]];
    const Vector3D& b = polys.points[face[1]];
    const Vector3D& c = polys.points[face[2]];
    // The lens is at the origin, so the sum of the corners points from it towards the face. A
    // positive product means that the normal already points away.
    if (Dot(Cross(b - a, c - a), a + b + c) > 0) continue;
    const bool triangle = face[2] == face[3];
    std::swap(face[1], face[triangle ? 2 : 3]);
    if (triangle) face[3] = face[2];
  }
}

PolyMesh MakeBoxToCorners(const OpenBoxParams& params) {
  const Gate slide = SlideOf(params, std::clamp(params.cornerScale, 0.001, 1000.0));
  const PolyMesh gate = MakeGateQuad(slide);
  PolyMesh polys;
  polys.points = gate.points;
  polys.points.insert(polys.points.end(), params.corners.begin(), params.corners.end());
  if (const auto rings = SortedByAngle(polys.points)) {
    AppendZippedWalls(rings->first, rings->second, polys);
  } else {
    // Without a usable view, corners are joined by index, which assumes that the picture's corners
    // are in the slide's order.
    polys.faces = {{4, 5, 1, 0}, {5, 6, 2, 1}, {6, 7, 3, 2}, {7, 4, 0, 3}};
  }
  // The slide gets its own copies of its points, so that the walls do not share its texture
  // coordinates.
  if (params.slide) AppendPolyMesh(gate, polys);
  TurnOutward(polys);
  return polys;
}

// Only the slide, whose points come last, is textured.
void MapSlide(ModelMesh& mesh) {
  mesh.uvs.assign(mesh.vertices.size(), {0, 0});
  std::ranges::copy(std::array<ModelMesh::Uv, 4>{{{0, 1}, {1, 1}, {1, 0}, {0, 0}}},
                    mesh.uvs.end() - 4);
}

}  // namespace

OpenBoxBuildResult BuildOpenBoxGeometry(const OpenBoxParams& params) {
  OpenBoxBuildResult result;
  if (!IsUsable(params)) return result;
  result.cornerMode = params.cornersEnabled && std::ranges::all_of(params.corners, IsSet);
  PolyMesh polys = result.cornerMode ? MakeBoxToCorners(params)
                                     : MakeOpenBoxShell(SlideOf(params, 1), params.slide, true);
  // The object faces its local -z, with the picture's right along -x.
  for (Vector3D& p : polys.points) p = {-p.y, p.z, -p.x};
  // The turn above is a pure rotation and keeps the winding. A scale of 1 keeps the object's unit.
  result.mesh = FinishProceduralMesh(polys, 1);
  if (params.slide) {
    result.slideFace = static_cast<std::int32_t>(result.mesh.faces.size()) - 1;
    MapSlide(result.mesh);
  }
  return result;
}

}  // namespace kavel
