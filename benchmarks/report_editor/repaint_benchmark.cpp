// Repainting the Edit view with a rig of 4,096 machines, compared with one of 64. In both, the
// selected table of the rig fills the view.
#include <benchmark/benchmark.h>

#include "engine/report/demo.h"
#include "plugin/report/self_test/test_editor.h"
#include "tests/support/report_samples.h"

namespace kavel {
namespace {

void Repaint(benchmark::State& state, int rig_side) {
  const ReportScene scene = SampleScene({SampleRig("Rig", rig_side, rig_side)});
  TestEditor test(SampleFonts(), MakeDemoReport(scene), scene);
  ReportEditor& editor = test.workspace.editor;
  editor.selected_block = test.workspace.report.sections[1].blocks[1].id;
  test.Paint();
  editor.edit_scroll.offset = 700;
  for (auto _ : state) test.Paint();
  if (rig_side > 8) state.counters["allowed"] = 3;
}

BENCHMARK_CAPTURE(Repaint, large, 64)->Name("report/repaint_4096");
BENCHMARK_CAPTURE(Repaint, small, 8)->Name("report/repaint_4096/yardstick");

}  // namespace
}  // namespace kavel
