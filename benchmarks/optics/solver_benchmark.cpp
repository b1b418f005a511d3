#include <benchmark/benchmark.h>

#include <string>

#include "engine/optics/solver.h"

namespace kavel {
namespace {

// A catalogue projector with twelve compatible lenses, each with its own formulas.
OpticsState ProjectorWithTwelveLenses() {
  OpticsState state{.id_projector = 1, .db_mode = true, .has_db_data = true, .lumens = 20000};
  for (int i = 0; i < 12; ++i) {
    RelationRow& relation = state.relations.emplace_back();
    relation.IdProjector = 1;
    relation.IdLens = i + 1;
    relation.CommercialRatioMin = 0.5 + 0.5 * i;
    relation.CommercialRatioMax = 1 + 0.6 * i;
    const std::string wide = std::to_string(50 + 50 * i), tele = std::to_string(100 + 60 * i);
    relation.FormulaRatioLWSW = wide + "/100+0,0213/SW";
    relation.FormulaRatioLTSW = "(" + tele + "*SW+2,13)/(100*SW)";
    relation.LuminosityLossW = 5;
    relation.LuminosityLossT = 15;
  }
  state.built_lens_id = state.selected_lens_id = 5;
  state.lens_loss_preference = true;
  return state;
}

constexpr OpticsInputs kInputs{.width = 400,
                               .requested_width = 400,
                               .distance = 1100,
                               .throw_ratio = 2.75,
                               .scene_distance = 1100};

void Solve(benchmark::State& state) {
  const OpticsState projector = ProjectorWithTwelveLenses();
  for (auto _ : state) benchmark::DoNotOptimize(SolveOptics(projector, kInputs));
  state.counters["allowed"] = 2;
}
BENCHMARK(Solve)->Name("solver/12_lenses");

// The lens windows that this solve evaluates: three to bound the width, one for the range there,
// one for the selected lens, one to report, and one for the range at the requested width.
void SolveYardstick(benchmark::State& state) {
  constexpr int kEvaluations = 7;
  const OpticsState projector = ProjectorWithTwelveLenses();
  for (auto _ : state) {
    for (int i = 0; i < kEvaluations; ++i) {
      benchmark::DoNotOptimize(
          CollectLensThrowWindows(projector.relations, 1, {.sw_m = 4, .l_m = 11}));
    }
  }
}
BENCHMARK(SolveYardstick)->Name("solver/12_lenses/yardstick");

}  // namespace
}  // namespace kavel
