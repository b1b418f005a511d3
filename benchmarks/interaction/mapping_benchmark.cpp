// Camera mapping with 5,000 receivers and 30 projectors: a rebuild that finds nothing changed,
// compared with one walk that hashes every object; and a rebuild after one projector moved,
// compared with the first rebuild.
#include <benchmark/benchmark.h>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "plugin/base/scene_walk.h"
#include "plugin/interaction/camera_mapping.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// A facade of 100 x 50 panels, 30 x 7.5 m, lit by three rows of ten overlapping pictures. The
// document is not the active one, so its own hook does nothing.
class Facade {
 public:
  Facade() {
    session_.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
    document_ = host::InsertDocument(host::BaseDocument::Alloc());
    host::SetActiveDocument(host::InsertDocument(host::BaseDocument::Alloc()));
    for (int i = 0; i < 5000; ++i) {
      host::BaseObject& panel = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
      panel.SetParameter(host::CUBE_SIZE, host::Vector(30, 15, 2));
      panel.SetRelPos({30.0 * (i % 100), 15.0 * (i / 100), 600});
    }
    for (int i = 0; i < 30; ++i) {
      projector_ = document_->InsertObject(host::BaseObject::Alloc(kProjectorObject));
      Set(*projector_, PROJECTOR_FREE_FROM_TARGET, true);
      projector_->SetRelPos({150 + 300.0 * (i % 10), 125 + 250.0 * (i / 10), 0});
    }
    Settle();
  }

  host::BaseDocument& Document() { return *document_; }
  bool Rebuild() { return mapping_.RebuildCameraMapping(*document_); }

  void Settle() {
    do {
      document_->ExecutePasses();
    } while (Rebuild());
  }
  void Clear() {
    mapping_.ClearCameraMapping(*document_);
    document_->ExecutePasses();
  }
  // By a third of its picture, there or back.
  void MoveOneProjector() {
    way_ = -way_;
    projector_->SetRelPos(projector_->GetMl().off + way_);
    document_->ExecutePasses();
  }

 private:
  host::Session session_;
  host::BaseDocument* document_ = nullptr;
  host::BaseObject* projector_ = nullptr;
  CameraMapping mapping_;
  host::Vector way_ = {120, 0, 0};
};

void RebuildUnchanged(benchmark::State& state) {
  Facade facade;
  for (auto _ : state) {
    if (facade.Rebuild()) state.SkipWithError("the scene is not at rest");
  }
  state.counters["allowed"] = 2.5;
}
BENCHMARK(RebuildUnchanged)->Name("interaction/rebuild_unchanged");

void HashEveryObject(benchmark::State& state) {
  Facade facade;
  for (auto _ : state) {
    for (const host::BaseObject& object : SceneWalk(facade.Document())) {
      benchmark::DoNotOptimize(ObjectStateHash(object));
    }
  }
}
BENCHMARK(HashEveryObject)->Name("interaction/rebuild_unchanged/yardstick");

// Times one rebuild after each `prepare`, which must leave it something to do.
void RebuildAfter(benchmark::State& state, void (Facade::*prepare)()) {
  Facade facade;
  for (auto _ : state) {
    state.PauseTiming();
    facade.Settle();
    (facade.*prepare)();
    state.ResumeTiming();
    if (!facade.Rebuild()) state.SkipWithError("nothing changed");
  }
}

void RebuildAfterMove(benchmark::State& state) {
  RebuildAfter(state, &Facade::MoveOneProjector);
  state.counters["allowed"] = 0.2;
}
BENCHMARK(RebuildAfterMove)->Name("interaction/rebuild_after_move")->Iterations(30);

void RebuildFirst(benchmark::State& state) {
  RebuildAfter(state, &Facade::Clear);
}
BENCHMARK(RebuildFirst)->Name("interaction/rebuild_after_move/yardstick")->Iterations(10);

}  // namespace
}  // namespace kavel
