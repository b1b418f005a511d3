// Refreshing and redrawing the manager with 500 projectors in 20 groups, compared with 50.
#include <benchmark/benchmark.h>

#include <string>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/manager/manager_dialog.h"

namespace kavel {
namespace {

// The same for both sizes, so that they differ in projectors and not in groups: 500 gives 25 to a
// group, and 50 gives two or three.
constexpr int kGroups = 20;

void Refresh(benchmark::State& state, int projectors) {
  host::Session session;
  session.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
  host::BaseDocument* document = host::InsertDocument(host::BaseDocument::Alloc());
  host::SetActiveDocument(document);
  for (int i = 0; i < projectors; ++i) {
    host::BaseObject* projector = document->InsertObject(host::BaseObject::Alloc(kProjectorObject));
    host::BaseContainer& data = *projector->GetDataInstance();
    Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
    // The first catalogue entry serves for all of them; front() needs the catalogue to have one.
    Set(data, PROJECTOR_MODEL, GetProjectorDatabase()->Projectors().front().IdProjector);
    SetProjectorGroup(projector, "Truss " + std::to_string(i % kGroups));
  }
  ProjectorManagerDialog dialog;
  dialog.Open({.size = {500, 560}});
  host::RunUntilIdle();

  bool lamp = true;
  for (auto _ : state) {
    // The assignment inside the call flips the flag on each pass, starting with false, so a
    // refresh never follows an unchanged scene.
    SetProjectorFlag(document->GetFirstObject(), MANAGER_LAMP, lamp = !lamp);
    dialog.Refresh();
    host::RunTurn();
  }
}

void LargeScene(benchmark::State& state) {
  Refresh(state, 500);
  // Ten times the projectors may take twelve times as long, which leaves room for linear growth
  // but not for quadratic.
  state.counters["allowed"] = 12;
}
BENCHMARK(LargeScene)->Name("manager/refresh_of_500_projectors");

void SmallScene(benchmark::State& state) {
  Refresh(state, 50);
}
BENCHMARK(SmallScene)->Name("manager/refresh_of_500_projectors/yardstick");

}  // namespace
}  // namespace kavel
