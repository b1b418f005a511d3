// Moving the picture of a stack of four back into a dented image circle.
#include <benchmark/benchmark.h>

#include <cmath>
#include <vector>

#include "engine/placement/nearest_shift.h"
#include "tests/engine/placement/every_pair_search.h"

namespace kavel {
namespace {

// Sixty points, every fifth one pushed inwards.
ShiftRegion DentedImageCircle() {
  ShiftRegion region{.polygon = {}, .width = 1, .aspect = 0.5625};
  for (int i = 0; i < 60; ++i) {
    const double angle = i * 2 * 3.14159265358979323846 / 60;
    const double radius = i % 5 == 0 ? 1.02 : 1.1;
    region.polygon.push_back({radius * std::cos(angle), radius * std::sin(angle)});
  }
  return region;
}

// Targets next to the region, far from it, and in a corner between two dents.
const std::vector<Point2> kTargets = {{0.9, 0.1}, {0.5, 0.6}, {-3, 2}, {0.2, -1.1}, {-0.6, -0.4}};

template <typename Search>
void RunSearch(benchmark::State& state, const Search& search) {
  const ShiftRegion region = DentedImageCircle();
  const std::vector<Point2> offsets = TileOffsets(
      {.enabled = true, .units = 2, .units_cross = 2, .pitch = 0.4, .cross_pitch = 0.6}, 4);
  const Footprint footprint = PictureFootprint(region, offsets);
  for (auto _ : state) {
    for (const Point2 target : kTargets) {
      benchmark::DoNotOptimize(search(region, footprint, target));
    }
  }
}

void NearestShift(benchmark::State& state) {
  RunSearch(state, NearestFittingShift);
  state.counters["allowed"] = 0.1;
}
void NearestShiftYardstick(benchmark::State& state) {
  RunSearch(state, EveryPairSearch);
}

BENCHMARK(NearestShift)->Name("placement/nearest_shift");
BENCHMARK(NearestShiftYardstick)->Name("placement/nearest_shift/yardstick");

}  // namespace
}  // namespace kavel
