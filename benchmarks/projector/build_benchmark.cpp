// Rebuilding a catalogue projector, compared with cloning what it built; editing one projector
// among a hundred, compared with editing it alone; and evaluating a hundred that did not change.
#include <benchmark/benchmark.h>

#include "host/driver/edits.h"
#include "installation.h"

namespace kavel {
namespace {

void Rebuild(benchmark::State& state) {
  Installation scene(1);
  for (auto _ : state) {
    scene.First().SetDirty(host::DIRTYFLAGS_DATA);
    scene.Document().ExecutePasses({.expressions = false});
  }
  // Beyond making the objects, a build checks the catalogue's file, solves the optics and writes
  // their texts. Each of these alone takes about as long as the clone.
  state.counters["allowed"] = 8;
}
BENCHMARK(Rebuild)->Name("projector/rebuild");

void CloneCache(benchmark::State& state) {
  Installation scene(1);
  for (auto _ : state) benchmark::DoNotOptimize(scene.First().GetCache()->GetClone());
}
BENCHMARK(CloneCache)->Name("projector/rebuild/yardstick");

void EditOneOf(benchmark::State& state, int projectors) {
  Installation scene(projectors);
  const int builds = scene.Builds();
  double bank = 0.25;
  for (auto _ : state) {
    bank = 0.75 - bank;
    host::EditParameter(scene.Document(), scene.First(), PROJECTOR_BANK.id, bank);
    scene.Document().ExecutePasses();
    // A growing undo history would add page faults to whichever of the two runs first.
    state.PauseTiming();
    scene.Document().DoUndo();
    state.ResumeTiming();
  }
  if (scene.Builds() - builds != state.iterations()) state.SkipWithError("others were built too");
}

void EditAmongMany(benchmark::State& state) {
  EditOneOf(state, 100);
  state.counters["allowed"] = 3;
}
BENCHMARK(EditAmongMany)->Name("projector/edit_one_of_100");

void EditAlone(benchmark::State& state) {
  EditOneOf(state, 1);
}
BENCHMARK(EditAlone)->Name("projector/edit_one_of_100/yardstick");

// Counts the builds and the changes of the material list, of which there must be none.
void EvaluateUnchanged(benchmark::State& state) {
  Installation scene(100);
  const auto work = [&] {
    return scene.Builds() + scene.Document().GetHDirty(host::HDIRTYFLAGS_MATERIAL);
  };
  const std::uint32_t before = work();
  for (auto _ : state) scene.Document().ExecutePasses();
  state.counters["measured"] = work() - before;
  state.counters["yardstick"] = 1;
  state.counters["allowed"] = 0;
}
BENCHMARK(EvaluateUnchanged)->Name("projector/work_for_100_unchanged");

}  // namespace
}  // namespace kavel
