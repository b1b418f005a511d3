#include "engine/geometry/open_box_shell.h"

#include <algorithm>
#include <cmath>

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

void AppendBack(std::int32_t ring, PolyMesh& shell) {
  shell.faces.push_back({ring + 3, ring + 2, ring + 1, ring});
}

void AppendPlainShell(const Gate& gate, PolyMesh& shell) {
  const std::int32_t back = AppendRectCorners(shell.points, -0.1, HalfSize(gate), {});
  const std::int32_t front =
      AppendRectCorners(shell.points, gate.depth, HalfSize(gate), Centre(gate));
  AppendBack(back, shell);
  BridgeRings(shell.faces, back, front);
}

// Appends a wide box around the projector, a front wall with an opening, and a tunnel from there to
// a more distant gate.
void AppendFlaredShell(const Gate& gate, PolyMesh& shell) {
  const Point2 half = HalfSize(gate);
  const Point2 mouth{std::max(1.6 * half.x + std::fabs(gate.offset_y), 2 * half.x),
                     std::max(1.6 * half.y + std::fabs(gate.offset_z), 2 * half.y)};
  const double size = std::max(mouth.x, mouth.y);
  const double length = std::min(size, gate.depth);
  const double ratio = gate.depth > 0 ? length / gate.depth : 1;

  const std::int32_t back = AppendRectCorners(shell.points, -size / 2, mouth, {});
  const std::int32_t front = AppendRectCorners(shell.points, length, mouth, {});
  const std::int32_t opening =
      AppendRectCorners(shell.points, length, Scaled(half, ratio), Scaled(Centre(gate), ratio));
  AppendBack(back, shell);
  BridgeRings(shell.faces, back, front);
  for (int i = 0; i < 4; ++i) {
    const int j = (i + 1) % 4;
    shell.faces.push_back({front + i, front + j, opening + j, opening + i});
  }
  if (ratio < 0.999) {
    BridgeRings(shell.faces, opening,
                AppendRectCorners(shell.points, gate.depth, half, Centre(gate)));
  }
}

}  // namespace

std::int32_t AppendRectCorners(std::vector<Vector3D>& points, double x, const Point2& half_size,
                               const Point2& centre) {
  const auto first = static_cast<std::int32_t>(points.size());
  const double y0 = centre.x - half_size.x, y1 = centre.x + half_size.x;
  const double z0 = centre.y - half_size.y, z1 = centre.y + half_size.y;
  points.insert(points.end(), {{x, y0, z0}, {x, y1, z0}, {x, y1, z1}, {x, y0, z1}});
  return first;
}

void BridgeRings(std::vector<PolyMesh::Face>& faces, std::int32_t a, std::int32_t b) {
  for (const auto& [i, j] : {std::pair{0, 1}, {2, 3}, {3, 0}, {1, 2}}) {
    faces.push_back({a + i, a + j, b + j, b + i});
  }
}

PolyMesh MakeGateQuad(const Gate& gate) {
  PolyMesh quad;
  AppendRectCorners(quad.points, gate.depth, HalfSize(gate), Centre(gate));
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
