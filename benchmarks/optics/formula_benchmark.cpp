/*
 * Compares evaluating a parsed formula with calling the same expression as compiled code, both
 * through one loop over the same distances.
 */
#include <benchmark/benchmark.h>

#include <optional>

#include "engine/optics/formula.h"

namespace kavel {
namespace {

// A catalogue formula for the throw ratio as a function of distance.
constexpr const char* kFormula = "(L-0,0475)/(0,6842*L+0,0113)";

// Kept out of line so that the yardstick also pays for a call.
[[gnu::noinline]] std::optional<double> Compiled(const FormulaValues& values) {
  return (values.l_m - 0.0475) / (0.6842 * values.l_m + 0.0113);
}

template <class Formula>
void EvaluateAtManyDistances(benchmark::State& state, const Formula& formula) {
  FormulaValues values{1920, 1200, 0, 2.5};
  for (auto _ : state) {
    // Climbs from 2.5 to just past 40 in about a thousand steps, then starts over, so successive
    // calls get different inputs.
    values.l_m = values.l_m < 40 ? values.l_m + 0.0371 : 2.5;
    benchmark::DoNotOptimize(formula(values));
  }
}

void Parsed(benchmark::State& state) {
  const ParsedFormula formula(kFormula);
  EvaluateAtManyDistances(state, [&](const auto& values) { return formula.Evaluate(values); });
  state.counters["allowed"] = 10;
}
BENCHMARK(Parsed)->Name("formula/parsed");

void ParsedYardstick(benchmark::State& state) {
  EvaluateAtManyDistances(state, Compiled);
}
BENCHMARK(ParsedYardstick)->Name("formula/parsed/yardstick");

}  // namespace
}  // namespace kavel
