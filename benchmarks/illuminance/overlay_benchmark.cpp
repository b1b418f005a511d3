// The luma map in a view of eight lit walls among a thousand other objects: an unchanged redraw
// against drawing the stored cells, a rebuild after one occluder moved against the first build, and
// the first build on eight workers against that on one.
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/loop/parallel.h"
#include "host/viewport/redraw.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/projector/projector.h"
#include "wall.h"

namespace kavel {
namespace {

constexpr int kWalls = 8;
constexpr int kQuadsPerSide = 12;
constexpr int kOtherObjects = 1000;

// A scene at rest for the overlay to map, plus an empty document that lends it a view. The
// constructor depends on its order: projectors, an evaluation, walls placed from the evaluated
// cones, then the other objects and a second evaluation.
class Venue {
 public:
  explicit Venue(int workers) {
    session_.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
    blank_ = host::InsertDocument(host::BaseDocument::Alloc());
    document_ = host::InsertDocument(host::BaseDocument::Alloc());
    host::SetActiveDocument(document_);
    for (int i = 0; i < kWalls; ++i) Add(kProjectorObject).SetRelPos({3000.0 * i, 0, 0});
    Settle();
    // value() has no fallback, so the projectors must be evaluated before their light sources are
    // read here.
    for (const host::BaseObject* projector : CollectSceneProjectors(document_)) {
      AddWall(ReadGeneratorLightSource(projector).value());
    }
    for (int i = 0; i < kOtherObjects; ++i) AddCube({25.0 * i, -1000, -500});
    // Each AddWall call overwrote near_wall_, so the occluder stands before the last wall.
    occluder_ = &AddCube(near_wall_);
    Settle();
    document_->GetActiveRenderData()->InsertVideoPost(
        host::BaseVideoPost::Alloc(kLumaMapVideoPost));
    View().SetParameter(host::VIEW_LIGHT_MAP, 1);
    host::SetWorkerCount(workers);
  }
  // The worker count is set through a free function and not on the session, so it goes back to 0
  // here rather than carrying over to the next benchmark.
  ~Venue() { host::SetWorkerCount(0); }

  // That of an empty document, so that a redraw does nothing but drop the recorded calls.
  host::BaseDraw& View() { return *blank_->GetActiveBaseDraw(); }

  void Update(LumaMapOverlay& overlay) { overlay.Update(document_, &View()); }

  // Without the drawing, which is the same after any build.
  double SecondsToBuild(LumaMapOverlay& overlay) {
    host::RedrawView(View());
    const auto start = std::chrono::steady_clock::now();
    Update(overlay);
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    // draw_ms is in milliseconds: 0.050 s taken with 8 ms of drawing gives 0.042 s.
    return taken.count() - overlay.GetStatistics().draw_ms / 1000;
  }

  // The offset flips between -30 and 30 and never returns to 0, so from the second call on the 20
  // cm cube jumps 60 cm and there is always a change to find.
  void MoveOccluder() {
    side_ = -side_;
    occluder_->SetRelPos(near_wall_ + host::Vector(side_, 0, 0));
  }

 private:
  static void Settle() {
    host::EventAdd();
    host::RunFor(1000);
  }

  host::BaseObject& Add(std::int32_t type) {
    return *document_->InsertObject(host::BaseObject::Alloc(type));
  }

  host::BaseObject& AddCube(const host::Vector& middle) {
    host::BaseObject& cube = Add(host::Ocube);
    cube.SetParameter(host::CUBE_SIZE, host::Vector(20));
    cube.SetRelPos(middle);
    return cube;
  }

  // Twelve metres wide, and a little larger than the picture.
  void AddWall(const ProjectorCone& cone) {
    auto wall = MakeWall(kQuadsPerSide, kQuadsPerSide, 1200, 1200 * cone.aspect);
    const host::Vector to_wall(0, 0, 1100 * cone.tr);
    wall->SetRelPos(cone.world.off + to_wall);
    document_->InsertObject(std::move(wall));
    // With a cone.tr of 1.5 the wall stands 1650 cm away and this point 1633.5 cm. The cube
    // reaches 10 cm from its middle, so it stays clear of the wall.
    near_wall_ = cone.world.off + to_wall * 0.99;
  }

  host::Session session_;
  host::BaseDocument* blank_ = nullptr;
  host::BaseDocument* document_ = nullptr;
  host::BaseObject* occluder_ = nullptr;
  host::Vector near_wall_;
  double side_ = 30;
};

void Redraw(benchmark::State& state, bool only_cells) {
  Venue venue(1);
  LumaMapOverlay overlay;
  venue.Update(overlay);
  for (auto _ : state) {
    state.PauseTiming();
    host::RedrawView(venue.View());
    state.ResumeTiming();
    if (only_cells) {
      overlay.DrawCells(venue.View());
    } else {
      venue.Update(overlay);
    }
  }
  // The update before the loop makes the one build allowed here. Another would mean that the loop
  // had timed more than an unchanged redraw.
  if (overlay.GetStatistics().rebuilds != 1) state.SkipWithError("the map was rebuilt");
  // Left off the yardstick, because main.cpp judges the results that carry this counter.
  if (!only_cells) state.counters["allowed"] = 1.2;
}
BENCHMARK_CAPTURE(Redraw, , false)->Name("luma/unchanged_redraw");
BENCHMARK_CAPTURE(Redraw, , true)->Name("luma/unchanged_redraw/yardstick");

void FirstBuild(benchmark::State& state, int workers) {
  Venue venue(workers);
  for (auto _ : state) {
    // A new overlay has nothing stored, so each pass is a first build of the same scene.
    LumaMapOverlay overlay;
    state.SetIterationTime(venue.SecondsToBuild(overlay));
  }
  if (workers > 1) state.counters["allowed"] = 0.3;
}
BENCHMARK_CAPTURE(FirstBuild, , 8)->Name("luma/build_on_8_workers")->UseManualTime();
BENCHMARK_CAPTURE(FirstBuild, , 1)->Name("luma/build_on_8_workers/yardstick")->UseManualTime();

void MoveOneOccluder(benchmark::State& state) {
  Venue venue(1);
  LumaMapOverlay overlay;
  venue.Update(overlay);
  for (auto _ : state) {
    venue.MoveOccluder();
    state.SetIterationTime(venue.SecondsToBuild(overlay));
  }
  // The occluder stands before one of eight walls, so the maps of the other seven must be left
  // alone.
  if (overlay.GetStatistics().maps_rebuilt != 1) state.SkipWithError("not one mask was redrawn");
  state.counters["allowed"] = 0.25;
}
BENCHMARK(MoveOneOccluder)->Name("luma/one_occluder_moved")->UseManualTime();
// Registered again because main.cpp finds a yardstick by the operation's name plus "/yardstick".
BENCHMARK_CAPTURE(FirstBuild, , 1)->Name("luma/one_occluder_moved/yardstick")->UseManualTime();

}  // namespace
}  // namespace kavel
