/*
 * Builds a gate and the box behind it from rectangles perpendicular to x, each appended as a ring
 * of four points. Rings are joined in pairs by quads with matching corner numbers, so every ring
 * must list its corners in the same order. MakeOpenBoxShell picks the plain or flared shell and
 * adds the gate last, which callers can rely on to find its face.
 */
#include "engine/geometry/open_box_shell.h"

#include <algorithm>
#include <cmath>

#include "engine/placement/polygon.h"

namespace kavel {
namespace {

Point2 HalfSize(const Gate& gate) {
  return {gate.width / 2, gate.height / 2};
}
Point2 Centre(const Gate& gate) {
  return {gate.offset_y, gate.offset_z};
}
Point2 Scaled(const Point2& p, double factor) {
  return {p.x * factor, p.y * factor};
}

// Appends the four corners of a rectangle perpendicular to x. Returns the index of the first.
std::int32_t AppendRing(std::vector<Vector3D>& points, double x, const Point2& centre,
                        const Point2& half_size) {
  const auto first = static_cast<std::int32_t>(points.size());
  std::vector<Point2> corners;
  AppendRectCorners(corners, centre, half_size);
  for (const Point2& corner : corners) points.push_back({x, corner.x, corner.y});
  return first;
}

// Joins two such rings by four quads.
void BridgeRings(std::vector<PolyMesh::Face>& faces, std::int32_t a, std::int32_t b) {
  // The corners of each quad run along one ring and back along the other; swapping the rings would
  // turn the walls inside out.
  for (const auto& [i, j] : {std::pair{0, 1}, {2, 3}, {3, 0}, {1, 2}}) {
    faces.push_back({a + i, a + j, b + j, b + i});
  }
}

void AppendBack(std::int32_t ring, PolyMesh& shell) {
  // Reversed order, so that the back faces away from the gate.
  shell.faces.push_back({ring + 3, ring + 2, ring + 1, ring});
}

void AppendPlainShell(const Gate& gate, PolyMesh& shell) {
  const std::int32_t back = AppendRing(shell.points, -0.1, {}, HalfSize(gate));
  const std::int32_t front = AppendRing(shell.points, gate.depth, Centre(gate), HalfSize(gate));
  AppendBack(back, shell);
  BridgeRings(shell.faces, back, front);
}

// Appends a wide box around the projector, a front wall with an opening, and a tunnel from there to
// a more distant gate.
void AppendFlaredShell(const Gate& gate, PolyMesh& shell) {
  const Point2 half = HalfSize(gate);
  // Half the size of the wide box. Beyond twice the gate it grows to make room for the offset: a
  // half width of 0.5 and an offset of 0.4 give 1.2 instead of 1.
  const Point2 mouth{std::max(1.6 * half.x + std::fabs(gate.offset_y), 2 * half.x),
                     std::max(1.6 * half.y + std::fabs(gate.offset_z), 2 * half.y)};
  const double size = std::max(mouth.x, mouth.y);
  const double length = std::min(size, gate.depth);
  // The opening is the gate shrunk towards the origin, so the tunnel follows the light's rays.
  // With a size of 1 and a depth of 4 it lies at x = 1, a quarter as large. A depth of zero avoids
  // the division.
  const double ratio = gate.depth > 0 ? length / gate.depth : 1;

  const std::int32_t back = AppendRing(shell.points, -size / 2, {}, mouth);
  const std::int32_t front = AppendRing(shell.points, length, {}, mouth);
  const std::int32_t opening =
      AppendRing(shell.points, length, Scaled(Centre(gate), ratio), Scaled(half, ratio));
  AppendBack(back, shell);
  BridgeRings(shell.faces, back, front);
  for (int i = 0; i < 4; ++i) {
    const int j = (i + 1) % 4;
    shell.faces.push_back({front + i, front + j, opening + j, opening + i});
  }
  // Otherwise the front wall is already at the gate, and a tunnel would have no length.
  if (ratio < 0.999) {
    BridgeRings(shell.faces, opening, AppendRing(shell.points, gate.depth, Centre(gate), half));
  }
}

}  // namespace

PolyMesh MakeGateQuad(const Gate& gate) {
  PolyMesh quad;
  AppendRing(quad.points, gate.depth, Centre(gate), HalfSize(gate));
  quad.faces = {{0, 1, 2, 3}};
  return quad;
}

PolyMesh MakeOpenBoxShell(const Gate& gate, bool include_gate, bool flared) {
  PolyMesh shell;
  if (flared) {
    AppendFlaredShell(gate, shell);
  } else {
    AppendPlainShell(gate, shell);
  }
  if (include_gate) AppendPolyMesh(MakeGateQuad(gate), shell);
  return shell;
}

}  // namespace kavel
