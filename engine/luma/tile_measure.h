// Measures the illuminance on the cells of a tile, and quarters the cells across which it changes
// sharply. Positions are the scene's. Tiles that share a budget may be measured on many threads.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <vector>

#include "engine/luma/tile_layout.h"

namespace kavel {

// Corners in the order (u0, v0), (u1, v0), (u1, v1), (u0, v1).
struct LumaCell {
  struct Corner {
    Vector3D position;  // on the surface
    double lux = 0;

    friend bool operator==(const Corner&, const Corner&) = default;
  };

  std::array<Corner, 4> corners;
  std::array<Rgb, 4> colours = {};

  friend bool operator==(const LumaCell&, const LumaCell&) = default;
};

// The work that went into some cells. Unlit cells count even when they are dropped.
struct LumaCost {
  std::int64_t samples = 0;
  std::int64_t cells = 0;

  LumaCost& operator+=(const LumaCost& more) {
    samples += more.samples;
    cells += more.cells;
    return *this;
  }
};

// What one build of the map may still spend on splitting cells.
class RefinementBudget {
 public:
  static constexpr LumaCost kWhole = {.samples = 400'000, .cells = 160'000};
  static constexpr LumaCost kSplit = {.samples = 5, .cells = 3};

  explicit RefinementBudget(const LumaCost& spent);

  // Returns false when either the samples or the cells would run out.
  [[nodiscard]] bool TakeSplit();

 private:
  std::atomic<std::int64_t> splits_left_;
};

struct MeasuredTile {
  std::vector<LumaCell> cells;   // without their colours
  Vector3D lift;                 // the patch's
  bool lit_from_behind = false;  // the tile's
  LumaCost cost;
  double peak_lux = 0;
  bool budget_hit = false;  // a cell stayed whole that should have been split

  // How far off the surface to draw the cells for a viewer there. They float on the side of the
  // normal. From behind they show only if light comes from there too, and then lie on the surface:
  // a lift would push those of a thin box's far side out of its near one.
  Vector3D LiftFor(const Vector3D& eye) const {
    const bool from_behind = !cells.empty() && Dot(lift, eye - cells[0].corners[0].position) < 0;
    return from_behind && lit_from_behind ? Vector3D() : lift;
  }
};

MeasuredTile MeasureTile(const LumaTile& tile, const LumaBeamSet& set,
                         const LumaMapSettings& settings, RefinementBudget& budget);

}  // namespace kavel
