// Redrawing a hundred projectors with their panels, compared with ten; and a step of a target drag,
// compared with the rebuild and the redraw that it causes. Nothing is painted.
#include <benchmark/benchmark.h>

#include "host/viewport/redraw.h"
#include "installation.h"
#include "plugin/projector/view/drag.h"

namespace kavel {
namespace {

// Building and selecting the scene stay outside the timed loop, so that only redraws of a standing
// scene are measured.
void RedrawSelected(benchmark::State& state, int projectors) {
  Installation scene(projectors);
  for (host::BaseObject* projector : CollectSceneProjectors(&scene.Document())) {
    // Adding extends the selection; replacing it would leave only the last projector selected.
    scene.Document().SetActiveObject(projector, host::SelectionMode::kAdd);
  }
  host::BaseDraw& view = *scene.Document().GetActiveBaseDraw();
  host::RedrawView(view);  // renders the name bands
  for (auto _ : state) host::RedrawView(view);
}

void RedrawMany(benchmark::State& state) {
  RedrawSelected(state, 100);
  // The limit on the ratio to the yardstick: ten times the projectors may take twelve times as
  // long, a fifth more than linear growth.
  state.counters["allowed"] = 12;
}
BENCHMARK(RedrawMany)->Name("projector/redraw_100");

void RedrawFew(benchmark::State& state) {
  RedrawSelected(state, 10);
}
BENCHMARK(RedrawFew)->Name("projector/redraw_100/yardstick");

void DragTarget(benchmark::State& state) {
  Installation scene(1);
  host::BaseObject& projector = scene.First();
  host::BaseDraw& view = *scene.Document().GetActiveBaseDraw();
  scene.Document().SetActiveObject(&projector);
  host::ObjectData& plugin = *host::ObjectDataOf(projector);
  // DetectHandle gets whole pixels, while the pointer keeps its fractions for the moves.
  host::Vector pointer = view.WorldToScreen(*ScreenCentreOfGenerator(&projector));
  const std::int32_t id = plugin.DetectHandle(projector, view, static_cast<std::int32_t>(pointer.x),
                                              static_cast<std::int32_t>(pointer.y), host::QCLICK);
  if (Handle{id} != Handle::kTarget) state.SkipWithError("the target was not grabbed");
  double way = 20;
  for (auto _ : state) {
    // The sign flips before the addition, so the steps are -20, +20, -20 and so on: each round
    // moves the pointer, yet it stays within 20 pixels of its start.
    pointer.x += way = -way;
    plugin.MoveHandle(projector, nullptr, pointer, id, 0, view);
    host::DrawViews(host::kDrawActiveView);
  }
  state.counters["allowed"] = 1.5;
}
BENCHMARK(DragTarget)->Name("projector/target_drag_step");

// Issues the same redraw call as DragTarget but asks for the rebuild with the dirty flag, so the
// ratio shows what moving the handle adds.
void RebuildAndRedraw(benchmark::State& state) {
  Installation scene(1);
  scene.Document().SetActiveObject(&scene.First());
  for (auto _ : state) {
    scene.First().SetDirty(host::DIRTYFLAGS_DATA);
    host::DrawViews(host::kDrawActiveView);
  }
}
BENCHMARK(RebuildAndRedraw)->Name("projector/target_drag_step/yardstick");

}  // namespace
}  // namespace kavel
