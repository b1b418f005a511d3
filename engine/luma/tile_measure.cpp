/*
 * Samples the illuminance at the grid points of a tile and turns the grid into cells, finer where
 * the light changes sharply. Measure walks the rows and hands each grid cell to Refine, which
 * keeps, drops or splits it; Split takes the new samples and passes the quarters back to Refine.
 * The budget is the only state that measurers on different threads change together. When it runs
 * out, which cells stay whole depends on the order in which the threads ask.
 */
#include "engine/luma/tile_measure.h"

#include <algorithm>
#include <utility>

namespace kavel {
namespace {

constexpr double kSmallestSplitEdge = 0.15;  // cm
constexpr double kLargestSmoothStep = 0.06;  // as a fraction of a cell's brightest corner

using Corners = std::array<LumaCell::Corner, 4>;

// The part of a patch that a cell covers.
struct CellRange {
  double u0, u1, v0, v1;
};

class TileMeasurer {
 public:
  TileMeasurer(const LumaTile& tile, const LumaBeamSet& set, const LumaMapSettings& settings,
               RefinementBudget& budget)
      : tile_(tile), set_(set), settings_(settings), budget_(budget) {}

  MeasuredTile Measure() && {
    const LumaPatch& patch = tile_.patch;
    result_.cost = {.samples = tile_.GridSamples(), .cells = tile_.GridCells()};
    result_.cells.reserve(tile_.GridCells());
    // Neighbouring rows share their samples: a full tile of 8 by 4 cells takes 45 instead of 128.
    Row lower = SampleRow(tile_.row_begin);
    for (std::int32_t row = tile_.row_begin; row < tile_.row_end; ++row) {
      const Row upper = SampleRow(row + 1);
      for (std::int32_t column = tile_.column_begin; column < tile_.column_end; ++column) {
        const std::int32_t i = column - tile_.column_begin;
        Refine({lower[i], lower[i + 1], upper[i + 1], upper[i]},
               {patch.U(column), patch.U(column + 1), patch.V(row), patch.V(row + 1)}, 0);
      }
      lower = upper;
    }
    result_.lift = patch.lift;
    result_.lit_from_behind = tile_.lit_from_behind;
    // Frees what was reserved above when all cells were dropped.
    if (result_.cells.empty()) result_.cells.shrink_to_fit();
    return std::move(result_);
  }

 private:
  using Row = std::array<LumaCell::Corner, LumaTile::kMostColumns + 1>;

  LumaCell::Corner Sample(double u, double v) const {
    const Vector3D position = tile_.patch.PointAt(u, v);
    return {position, LumaLuxAtPoint(set_, SceneToLumaFrame(position), tile_.beams)};
  }

  Row SampleRow(std::int32_t row) const {
    Row samples;
    for (std::int32_t column = tile_.column_begin; column <= tile_.column_end; ++column) {
      samples[column - tile_.column_begin] = Sample(tile_.patch.U(column), tile_.patch.V(row));
    }
    return samples;
  }

  void Refine(const Corners& c, const CellRange& range, std::int32_t depth) {
    const auto [low, high] = std::minmax({c[0].lux, c[1].lux, c[2].lux, c[3].lux});
    // The limit is relative. Corners between 95 and 100 lux stay whole, those between 90 and 100
    // are split, and a dark cell never is. The budget is asked last, so only cells that need a
    // split use it up.
    if (depth < settings_.edge_refinement && high - low > kLargestSmoothStep * high &&
        LongerEdge(c) >= kSmallestSplitEdge) {
      if (budget_.TakeSplit()) return Split(c, range, depth + 1);
      result_.budget_hit = true;
    }
    if (high <= 0 && !settings_.show_unlit) return;
    result_.cells.push_back({c});
    result_.peak_lux = std::max(result_.peak_lux, high);
  }

  void Split(const Corners& c, const CellRange& range, std::int32_t depth) {
    // Four edge midpoints and the centre are new samples, and four cells replace one, which makes
    // three more.
    result_.cost += RefinementBudget::kSplit;
    const auto [u0, u1, v0, v1] = range;
    const double u = (u0 + u1) / 2;
    const double v = (v0 + v1) / 2;
    const LumaCell::Corner bottom = Sample(u, v0);
    const LumaCell::Corner top = Sample(u, v1);
    const LumaCell::Corner left = Sample(u0, v);
    const LumaCell::Corner right = Sample(u1, v);
    const LumaCell::Corner centre = Sample(u, v);
    // Each quarter lists its corners in the parent's order, which LongerEdge and the ranges rely
    // on.
    Refine({c[0], bottom, centre, left}, {u0, u, v0, v}, depth);
    Refine({bottom, c[1], right, centre}, {u, u1, v0, v}, depth);
    Refine({centre, right, c[2], top}, {u, u1, v, v1}, depth);
    Refine({left, centre, top, c[3]}, {u0, u, v, v1}, depth);
  }

  static double LongerEdge(const Corners& c) {
    return std::max(Length(c[1].position - c[0].position), Length(c[3].position - c[0].position));
  }

  const LumaTile& tile_;
  const LumaBeamSet& set_;
  const LumaMapSettings& settings_;
  RefinementBudget& budget_;
  MeasuredTile result_;
};

}  // namespace

// The scarcer resource decides. After 100'000 samples and 40'000 cells, 60'000 and 40'000 splits
// are left, so 40'000 are granted.
RefinementBudget::RefinementBudget(const LumaCost& spent)
    : splits_left_(std::min((kWhole.samples - spent.samples) / kSplit.samples,
                            (kWhole.cells - spent.cells) / kSplit.cells)) {}

bool RefinementBudget::TakeSplit() {
  // fetch_sub returns the value before the subtraction, so the last split goes to one caller only.
  // Later calls push the count below zero and keep failing. Relaxed order is enough, as no other
  // data is passed through the counter.
  return splits_left_.fetch_sub(1, std::memory_order_relaxed) > 0;
}

MeasuredTile MeasureTile(const LumaTile& tile, const LumaBeamSet& set,
                         const LumaMapSettings& settings, RefinementBudget& budget) {
  return TileMeasurer(tile, set, settings, budget).Measure();
}

}  // namespace kavel
