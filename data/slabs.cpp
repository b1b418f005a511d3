#include "data/slabs.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace kavel {
namespace {

// A side's right, up and outward axes, as seen by someone facing it.
struct SideAxes {
  Vector3D right, up, out;
};
constexpr SideAxes kSides[] = {
    {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}},  {{-1, 0, 0}, {0, 1, 0}, {0, 0, -1}},
    {{0, 0, -1}, {0, 1, 0}, {1, 0, 0}}, {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}},
    {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}},
};

// The swatches form a row along the top of the texture, in the margin that a plain box's UVs leave
// unused. The rest of the texture has the shell's colour, for such boxes.
constexpr int kSwatches = 8;
constexpr double kSwatchRow = 2.0 / 1024;  // centre of the row, which is 4 pixels high

// Returns the slab's rounded rectangle, counter-clockwise and shrunk by `inset`.
std::vector<Point2> Outline(const Slab& slab, double inset) {
  const double half_width = slab.width / 2 - inset, half_height = slab.height / 2 - inset;
  // Keep the radius below half a side, so that no two points coincide.
  const double radius = std::min(std::max(slab.corner - inset, slab.corner / 4),
                                 0.98 * std::min(half_width, half_height));
  const int steps = static_cast<int>(std::ceil(std::sqrt(slab.corner / 0.005)));
  std::vector<Point2> points;
  for (int corner = 0; corner < 4; ++corner) {
    const double x = (corner == 0 || corner == 3 ? 1 : -1) * (half_width - radius);
    const double y = (corner < 2 ? 1 : -1) * (half_height - radius);
    for (int i = 0; i <= steps; ++i) {
      const double angle =
          (corner + static_cast<double>(i) / std::max(steps, 1)) * std::numbers::pi / 2;
      points.push_back(
          {slab.x + x + radius * std::cos(angle), slab.y + y + radius * std::sin(angle)});
    }
  }
  return points;
}

// One ring of the slab's profile, which runs from its back to the centre of its front.
struct Level {
  double outwards;
  double inset;
};

std::vector<Level> LevelsOf(const Slab& slab) {
  std::vector<Level> levels = {{slab.back, 0}};
  if (slab.edge > 0) levels.push_back({slab.front - slab.edge, 0});
  levels.push_back({slab.front, slab.edge});
  if (slab.hollow > 0) {
    levels.push_back({slab.front, slab.edge + slab.rim});
    levels.push_back({slab.front - slab.hollow, slab.edge + slab.rim});
  }
  return levels;
}

// Caps a ring with an even number of points, starting at index `first`.
void AddCap(std::int32_t first, std::int32_t count, bool looks_out, ModelMesh& mesh) {
  for (std::int32_t i = 0; i + 1 < count / 2; ++i) {
    const std::int32_t a = first + i, d = first + count - 1 - i;
    mesh.faces.push_back(looks_out ? ModelMesh::Face{a, a + 1, d - 1, d}
                                   : ModelMesh::Face{d, d - 1, a + 1, a});
  }
}

}  // namespace

void SlabModel::Add(Side side, const Slab& slab) {
  const auto& [right, up, out] = kSides[static_cast<int>(side)];
  const Vector3D origin = middle_ + out * (std::abs(Dot(out, size_)) / 2);
  const ModelMesh::Uv uv = {(static_cast<int>(slab.swatch) + 0.5) / kSwatches, kSwatchRow};
  const std::vector<Level> levels = LevelsOf(slab);
  auto ring = static_cast<std::int32_t>(mesh_.vertices.size());
  for (const Level& level : levels) {
    for (const Point2& at : Outline(slab, level.inset)) {
      const Vector3D p = origin + right * at.x + up * at.y + out * level.outwards;
      mesh_.vertices.push_back({p.x, p.y, p.z});
      mesh_.uvs.push_back(uv);
    }
  }
  const auto points = static_cast<std::int32_t>((mesh_.vertices.size() - ring) / levels.size());
  AddCap(ring, points, false, mesh_);
  for (std::size_t level = 1; level < levels.size(); ++level, ring += points) {
    for (std::int32_t i = 0; i < points; ++i) {
      const std::int32_t a = ring + i, b = ring + (i + 1) % points;
      mesh_.faces.push_back({a, b, b + points, a + points});
    }
  }
  AddCap(ring, points, true, mesh_);
}

}  // namespace kavel
