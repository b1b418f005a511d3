// Rebuilding a catalogue projector, compared with cloning what it built; editing one projector
// among a hundred, compared with editing it alone; and evaluating a hundred that did not change.
#include <benchmark/benchmark.h>

#include "engine/base/build_folders.h"
#include "host/driver/edits.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// A running host whose document holds that many catalogue projectors, all built.
class Installation {
 public:
  explicit Installation(int projectors) {
    session_.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
    document_ = host::InsertDocument(host::BaseDocument::Alloc());
    host::SetActiveDocument(document_);
    for (int i = 0; i < projectors; ++i) Add(i);
    host::EventAdd();
    host::RunFor(1000);
  }

  host::BaseDocument& Document() { return *document_; }
  host::BaseObject& First() { return *document_->GetFirstObject(); }

  int Builds() const {
    int builds = 0;
    for (const host::BaseObject* projector : CollectSceneProjectors(document_)) {
      builds += projector->GetEvaluationLog().builds;
    }
    return builds;
  }

 private:
  void Add(int place) {
    host::BaseObject& projector =
        *document_->InsertObject(host::BaseObject::Alloc(kProjectorObject));
    projector.SetRelPos({100.0 * place, 0, 0});
    host::BaseContainer& data = *projector.GetDataInstance();
    host::BaseContainer before = data;
    Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
    for (const ProjectorRow& model : GetProjectorDatabase()->Projectors()) {
      if (model.Label.ends_with("H20")) Set(data, PROJECTOR_MODEL, model.IdProjector);
    }
    projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
  }

  host::Session session_;
  host::BaseDocument* document_ = nullptr;
};

void Rebuild(benchmark::State& state) {
  Installation scene(1);
  for (auto _ : state) {
    scene.First().SetDirty(host::DIRTYFLAGS_DATA);
    scene.Document().ExecutePasses({.expressions = false});
  }
  state.counters["allowed"] = 3;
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
  double bank = 0;
  for (auto _ : state) {
    bank = 0.5 - bank;
    host::EditParameter(scene.Document(), scene.First(), PROJECTOR_BANK.id, bank);
    scene.Document().ExecutePasses();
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
