// Covers the polygons that beams can reach with grids of cells, and cuts the grids into tiles: the
// units in which the luma map is culled, measured and cached. Positions are the scene's, in
// centimetres with Y up; only the beams are asked in metres with Z up. Thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/luma/beam_set.h"
#include "engine/luma/index_loop.h"
#include "engine/luma/map_settings.h"

namespace kavel {

inline Vector3D SceneToLumaFrame(const Vector3D& point) {
  return Vector3D{point.x, point.z, point.y} * 0.01;
}

// Corners a, b, c, d. A triangle repeats its last one.
using SceneQuad = std::array<Vector3D, 4>;
using QuadMesh = std::span<const SceneQuad>;

// The grid over one polygon. u runs from a to b, v from a to d, both from 0 to 1.
struct LumaPatch {
  SceneQuad corners;
  Vector3D lift;  // along the normal; keeps the drawn cells clear of the surface
  std::int32_t columns = 1;
  std::int32_t rows = 1;

  Vector3D PointAt(double u, double v) const {
    const auto& [a, b, c, d] = corners;
    return (1 - v) * ((1 - u) * a + u * b) + v * ((1 - u) * d + u * c);
  }
  double U(std::int32_t column) const { return static_cast<double>(column) / columns; }
  double V(std::int32_t row) const { return static_cast<double>(row) / rows; }
};

struct LumaTile {
  static constexpr std::int32_t kMostColumns = 8;
  static constexpr std::int32_t kMostRows = 4;

  LumaPatch patch;
  // Its cells in the patch; the ends are excluded.
  std::int32_t column_begin = 0;
  std::int32_t column_end = 0;
  std::int32_t row_begin = 0;
  std::int32_t row_end = 0;
  std::vector<std::int32_t> beams = {};  // those that may touch it
  bool lit_from_behind = false;  // by at least one of them, or by any beam if there are none
  std::uint64_t hash = 0;        // of everything that its cells depend on

  std::int32_t GridCells() const { return (column_end - column_begin) * (row_end - row_begin); }
  std::int32_t GridSamples() const {
    return (column_end - column_begin + 1) * (row_end - row_begin + 1);
  }
};

struct LumaLighting {
  const LumaBeamSet& set;
  // One per beam; changes whenever the beam or its shadow mask does.
  std::span<const std::uint64_t> beam_keys;
};

struct TileLayout {
  // In the order of the polygons. Joining the runs would copy every tile of a large mesh.
  std::vector<std::vector<LumaTile>> runs;
  bool coarsened = false;  // the grids were scaled down to bound the number of samples
};

// Degenerate and non-finite polygons get no tiles.
TileLayout LayOutTiles(std::span<const QuadMesh> meshes, const LumaLighting& lighting,
                       const LumaMapSettings& settings, IndexLoop loop);

// False only if no polygon inside the box, which is in the beams' frame, would get a beam.
bool MayLightPolygonsIn(const LumaBeamSet& set, const BoundingBox& box);

}  // namespace kavel
