/*
 * Turns meshes into tiles, narrowing the list of beams on the way: a run of polygons is tested
 * first, then each polygon against the run's beams, then each tile against its polygon's beams.
 * The first loop makes the patches of every run and the second cuts them into tiles. CoarsenGrids
 * has to stand between them, because it needs the sample total of all runs and the tiles copy the
 * final grid. An iteration writes only to the slot of its own run, which also keeps the polygons
 * in order.
 */
#include "engine/luma/tile_layout.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>
#include <ranges>
#include <utility>

#include "engine/base/change_hash.h"

namespace kavel {
namespace {

constexpr double kMostCellsAlongEdge = 64;
constexpr double kMostGridSamples = 220'000;
// Neighbours in a mesh's list are mostly neighbours in space, so few beams reach a run of them.
constexpr std::size_t kPolygonsPerRun = 64;

struct LitPatch {
  LumaPatch patch;
  std::vector<std::int32_t> beams;
};

// In metres, for a polygon whose longest edge has that many centimetres. It covers rounding errors.
double CullingMargin(double longest_edge) {
  return 0.0001 * longest_edge + 0.0001;
}

// Contains the culling box of every polygon inside `box`.
BoundingBox GrownForAnyPolygon(const BoundingBox& box) {
  // The diagonal is at least as long as any edge inside the box, so this margin is no smaller than
  // a polygon's own. The box is in metres: 3 by 4 by 0 m has a diagonal of 500 cm and grows by
  // 0.0501 m.
  return box.Grown(CullingMargin(100 * Length(box.max - box.min)));
}

// Adds to the box passed in, so that calls can be chained over a run. The result is in the beams'
// frame.
BoundingBox BoundsOf(std::span<const Vector3D> corners, BoundingBox box = {}) {
  for (const Vector3D& corner : corners) box.Add(SceneToLumaFrame(corner));
  return box;
}

std::int32_t CellsAlong(double length, double cell_size) {
  // fmax returns the other operand for a NaN, so a NaN or zero cell size becomes the smallest one.
  // The clamp comes before the cast to keep huge counts in range. A length of 250 in cells of 40
  // gives 7.
  const double cells = std::ceil(length / std::fmax(cell_size, kSmallestLumaCell));
  return static_cast<std::int32_t>(std::clamp(cells, 1.0, kMostCellsAlongEdge));
}

std::optional<LitPatch> MakePatch(const SceneQuad& corners, const LumaBeamSet& set,
                                  std::span<const std::int32_t> candidates,
                                  const LumaMapSettings& settings) {
  const auto& [a, b, c, d] = corners;
  const Vector3D normal = Cross(b - a, c - a);
  const double normal_length = Length(normal);
  const double length_u = std::max(Length(b - a), Length(c - d));
  const double length_v = std::max(Length(d - a), Length(c - b));
  const double longest = std::max(length_u, length_v);
  // Length(d) is in the sum because std::max can drop a NaN, depending on the order of its
  // operands, and the normal does not involve d.
  if (!std::isfinite(normal_length + longest + Length(d))) return std::nullopt;
  if (normal_length < 1e-12 || longest < 1e-9) return std::nullopt;

  LitPatch lit;
  lit.patch.corners = corners;
  // The lift is 0.2% of the longest edge, at least 0.002 cm: an edge of 500 cm gives 1 cm.
  lit.patch.lift = normal * (std::max(0.002 * longest, 0.002) / normal_length);
  const BoundingBox box = BoundsOf(corners).Grown(CullingMargin(longest));
  std::ranges::copy_if(candidates, std::back_inserter(lit.beams),
                       [&](std::int32_t beam) { return set.beams[beam].MayTouchBox(box); });
  // A patch that no beam reaches keeps its default grid of one cell, as there is nothing to
  // resolve on it.
  if (lit.beams.empty()) return settings.show_unlit ? std::optional(lit) : std::nullopt;
  lit.patch.columns = CellsAlong(length_u, settings.cell_size);
  lit.patch.rows = CellsAlong(length_v, settings.cell_size);
  return lit;
}

std::vector<QuadMesh> SplitIntoRuns(std::span<const QuadMesh> meshes) {
  std::vector<QuadMesh> runs;
  for (const QuadMesh mesh : meshes) {
    // The runs are views into the caller's meshes. A mesh of 150 polygons gives runs of 64, 64 and
    // 22, and an empty one gives none.
    for (std::size_t first = 0; first < mesh.size(); first += kPolygonsPerRun) {
      runs.push_back(mesh.subspan(first, std::min(mesh.size() - first, kPolygonsPerRun)));
    }
  }
  return runs;
}

std::vector<LitPatch> MakePatches(QuadMesh run, const LumaBeamSet& set,
                                  const LumaMapSettings& settings) {
  BoundingBox box;
  for (const SceneQuad& polygon : run) box = BoundsOf(polygon, box);
  std::vector<std::int32_t> candidates;
  BeamsTouchingBox(set, GrownForAnyPolygon(box), candidates);

  std::vector<LitPatch> patches;
  if (candidates.empty() && !settings.show_unlit) return patches;
  patches.reserve(run.size());
  for (const SceneQuad& polygon : run) {
    if (auto patch = MakePatch(polygon, set, candidates, settings)) {
      patches.push_back(std::move(*patch));
    }
  }
  return patches;
}

// Returns whether the grids had too many samples.
bool CoarsenGrids(std::vector<std::vector<LitPatch>>& runs) {
  auto patches = runs | std::views::join;
  double samples = 0;
  for (const auto& [patch, beams] : patches) samples += (patch.columns + 1) * (patch.rows + 1);
  if (samples <= kMostGridSamples) return false;
  // Samples grow with the product of both counts, so each takes the square root of the ratio. With
  // 880'000 samples the scale is 0.5, and 10 by 6 cells become 5 by 3. A patch keeps at least one
  // cell each way.
  const double scale = std::sqrt(kMostGridSamples / samples);
  for (auto& [patch, beams] : patches) {
    patch.columns = std::max(1, static_cast<std::int32_t>(patch.columns * scale));
    patch.rows = std::max(1, static_cast<std::int32_t>(patch.rows * scale));
  }
  return true;
}

std::vector<std::int32_t> BeamsOnTile(const LumaTile& tile, const LumaBeamSet& set,
                                      std::span<const std::int32_t> candidates) {
  const auto at = [&patch = tile.patch](std::int32_t column, std::int32_t row) {
    return SceneToLumaFrame(patch.PointAt(patch.U(column), patch.V(row)));
  };
  // The end indices are excluded as cells, but their grid lines are the tile's far edges.
  const std::array corners = {
      at(tile.column_begin, tile.row_begin), at(tile.column_end, tile.row_begin),
      at(tile.column_end, tile.row_end), at(tile.column_begin, tile.row_end)};
  std::vector<std::int32_t> beams;
  std::ranges::copy_if(candidates, std::back_inserter(beams),
                       [&](std::int32_t beam) { return set.beams[beam].MayTouchPoints(corners); });
  return beams;
}

// An unlit tile shows from the same side as the lit ones of its wall.
bool IsLitFromBehind(const LumaTile& tile, const LumaBeamSet& set) {
  // The conversion only swaps axes and scales, so it holds for directions too. The swap mirrors
  // space, but both vectors go through it and the sign of their dot product stays.
  const Vector3D normal = SceneToLumaFrame(tile.patch.lift);
  const Vector3D corner = SceneToLumaFrame(tile.patch.corners[0]);
  const auto is_behind = [&](const LumaBeam& beam) {
    return beam.valid && Dot(normal, beam.origin - corner) < 0;
  };
  if (tile.beams.empty()) return std::ranges::any_of(set.beams, is_behind);
  return std::ranges::any_of(tile.beams,
                             [&](std::int32_t beam) { return is_behind(set.beams[beam]); });
}

// The part of the hash that all tiles of a patch share, computed once and copied for each tile.
ChangeHash HashPatch(const LumaPatch& patch, const LumaMapSettings& settings) {
  ChangeHash hash;
  hash.Mix(settings.edge_refinement).Mix(settings.show_unlit);
  for (const Vector3D& corner : patch.corners) hash.Mix(corner.x).Mix(corner.y).Mix(corner.z);
  return hash.Mix(patch.columns).Mix(patch.rows);
}

void CutIntoTiles(const LitPatch& lit, const LumaLighting& lighting,
                  const LumaMapSettings& settings, std::vector<LumaTile>& tiles) {
  const LumaPatch& patch = lit.patch;
  const ChangeHash patch_hash = HashPatch(patch, settings);
  // A grid of 20 by 6 cells gives columns 0 to 8, 8 to 16 and 16 to 20 in rows 0 to 4 and 4 to 6,
  // so six tiles.
  for (std::int32_t row = 0; row < patch.rows; row += LumaTile::kMostRows) {
    for (std::int32_t column = 0; column < patch.columns; column += LumaTile::kMostColumns) {
      LumaTile tile = {.patch = patch,
                       .column_begin = column,
                       .column_end = std::min(column + LumaTile::kMostColumns, patch.columns),
                       .row_begin = row,
                       .row_end = std::min(row + LumaTile::kMostRows, patch.rows)};
      tile.beams = BeamsOnTile(tile, lighting.set, lit.beams);
      if (tile.beams.empty() && !settings.show_unlit) continue;
      tile.lit_from_behind = IsLitFromBehind(tile, lighting.set);
      ChangeHash hash = patch_hash;
      // An unlit tile takes its side from beams that are not in its list, so the side must be
      // mixed in by itself.
      hash.Mix(column).Mix(row).Mix(tile.lit_from_behind);
      for (const std::int32_t beam : tile.beams) hash.Mix(lighting.beam_keys[beam]);
      tile.hash = hash.Value();
      tiles.push_back(std::move(tile));
    }
  }
}

}  // namespace

TileLayout LayOutTiles(std::span<const QuadMesh> meshes, const LumaLighting& lighting,
                       const LumaMapSettings& settings, IndexLoop loop) {
  const std::vector<QuadMesh> runs = SplitIntoRuns(meshes);
  const auto count = static_cast<int>(runs.size());
  std::vector<std::vector<LitPatch>> patches(count);
  loop(count, [&](int i) { patches[i] = MakePatches(runs[i], lighting.set, settings); });
  TileLayout layout;
  layout.coarsened = CoarsenGrids(patches);

  layout.runs.resize(count);
  loop(count, [&](int i) {
    layout.runs[i].reserve(patches[i].size());
    // Takes the patches out of their slot, so that their memory is freed once this run is cut.
    for (const LitPatch& patch : std::exchange(patches[i], {})) {
      CutIntoTiles(patch, lighting, settings, layout.runs[i]);
    }
  });
  return layout;
}

bool MayLightPolygonsIn(const LumaBeamSet& set, const BoundingBox& box) {
  // The same growth as in MakePatches, so that a beam which the layout would find is not ruled out
  // here.
  const BoundingBox grown = GrownForAnyPolygon(box);
  return std::ranges::any_of(set.beams,
                             [&](const LumaBeam& beam) { return beam.MayTouchBox(grown); });
}

}  // namespace kavel
