// Filling the settings of a projector whose 3D models are already loaded.
#include <benchmark/benchmark.h>

#include <memory>
#include <string>

#include "engine/catalogue/derived_values.h"
#include "engine/settings/catalogue_fill.h"

namespace kavel {
namespace {

// The value of the first entry in the frame menu or in the accessory menu.
std::int32_t FirstChoice(const ProjectorDatabase& database, std::int32_t projector, bool frames) {
  const auto choices = DescribeAccessoryConflicts(database, projector, 0, frames);
  return choices.empty() ? 0 : choices.front().Value;
}

// A sample projector with a mesh body, a frame, a cap and an accessory.
struct Equipped {
  ProjectorDatabase database{ProjectorDatabase::DefaultPath()};
  ProjectorChoices choices;
  std::shared_ptr<const ProjectorSettings> settings;

  Equipped() {
    database.Open();
    for (const ProjectorRow& row : database.Projectors()) {
      choices = {.model = row.IdProjector,
                 .frame = FirstChoice(database, row.IdProjector, true),
                 .accessory = FirstChoice(database, row.IdProjector, false)};
      settings = FillSettingsFromDatabase(&database, choices);
      if (settings->HasBodyMesh && settings->HasLensMesh && settings->FrameHasMesh &&
          !settings->Caps.empty() && settings->HasHandAccessory) {
        return;
      }
    }
    settings = nullptr;
  }
};

void Fill(benchmark::State& state) {
  const Equipped projector;
  if (!projector.settings) state.SkipWithError("no such projector in the sample catalogue");
  for (auto _ : state) {
    benchmark::DoNotOptimize(FillSettingsFromDatabase(&projector.database, projector.choices));
  }
  state.counters["allowed"] = 5;
}
BENCHMARK(Fill)->Name("settings/fill");

void LookUpOffered(const ProjectorDatabase& database, std::int32_t projector, std::int32_t lens) {
  for (const ProjectorAccessoryRow* offered : database.ProjectorAccessoriesOf(projector)) {
    const AccessoryRow* accessory = database.FindAccessory(offered->IdAccessory);
    benchmark::DoNotOptimize(database.FindAccessoryType(accessory->IdAccessoryType));
    if (const AccessoryFrameRow* frame = database.AccessoryFrameOf(accessory->IdAccessory)) {
      benchmark::DoNotOptimize(database.FindFrameType(frame->IdFrameType));
    }
    benchmark::DoNotOptimize(database.ConflictTypeOf(projector, lens, accessory->IdAccessory));
  }
}

// The model is looked up three times: for the material, for its dimensions and for the host's mesh.
void LookUpMounted(const ProjectorDatabase& database, std::int32_t id) {
  const AccessoryRow* accessory = database.FindAccessory(id);
  benchmark::DoNotOptimize(database.FindPbrMaterial(accessory->IdPbrMaterial));
  const ModelMesh* mesh = nullptr;
  for (int i = 0; i < 3; ++i) {
    benchmark::DoNotOptimize(mesh = database.GetModel3D(accessory->Model3DName));
  }
  if (mesh != nullptr) benchmark::DoNotOptimize(database.Derived().Find<MeshArrays>(mesh));
}

// The yardstick: only the catalogue look-ups that filling the settings makes.
void LookUp(benchmark::State& state) {
  const Equipped projector;
  if (!projector.settings) state.SkipWithError("no such projector in the sample catalogue");
  for (auto _ : state) {
    const ProjectorDatabase& database = projector.database;
    const ProjectorSettings& settings = *projector.settings;
    benchmark::DoNotOptimize(database.FindProjector(settings.IdProjector));
    benchmark::DoNotOptimize(database.DefaultRelationOf(settings.IdProjector));
    benchmark::DoNotOptimize(database.Derived().Find<ProjectorSettings>(
        database.FindRelation(settings.IdProjector, settings.IdLens)));
    LookUpOffered(database, settings.IdProjector, settings.IdLens);
    LookUpMounted(database, settings.FrameIdAccessory);
    for (const ModelPart& cap : settings.Caps) LookUpMounted(database, cap.IdAccessory);
    LookUpMounted(database, settings.HandAccessory.IdAccessory);
  }
}
BENCHMARK(LookUp)->Name("settings/fill/yardstick");

}  // namespace
}  // namespace kavel
