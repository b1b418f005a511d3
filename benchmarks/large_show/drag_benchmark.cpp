// A step of a target drag among 200 projectors on a facade of a million triangles, compared with
// one among 20 on the same facade. A step includes the evaluation, the redraw with its luma map and
// the job for camera mapping. Nothing is painted.
#include <benchmark/benchmark.h>

#include "large_show.h"

namespace kavel {
namespace {

constexpr int kTriangles = 1'000'000;
constexpr int kSteps = 4;

void DragStep(benchmark::State& state, int projectors) {
  LargeShow show(projectors, kTriangles);
  const host::Vector start = show.Target();
  while (state.KeepRunningBatch(kSteps)) show.DragTarget(std::vector(kSteps, 5.0));
  if (show.Target() == start) state.SkipWithError("the target did not move");
  if (projectors > 20) state.counters["allowed"] = 12;
}
BENCHMARK_CAPTURE(DragStep, , 200)
    ->Name("large_show/drag_step")
    ->Iterations(kSteps)
    ->Repetitions(1);
BENCHMARK_CAPTURE(DragStep, , 20)
    ->Name("large_show/drag_step/yardstick")
    ->Iterations(kSteps)
    ->Repetitions(1);

}  // namespace
}  // namespace kavel
