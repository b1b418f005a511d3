// Filling the settings of a projector whose 3D models have been read.
#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <stdexcept>
#include <string>

#include "engine/catalogue/derived_values.h"
#include "engine/catalogue/schema.h"
#include "engine/placement/choice_ids.h"
#include "engine/settings/catalogue_fill.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr std::int32_t kFrame = 1;
constexpr std::int32_t kCap = 2;
constexpr std::int32_t kHood = 3;

// A strip of `faces` quads in two material slots.
std::string ModelText(int faces) {
  std::string vertices = "[0,0,0],[0,1,0]";
  std::string quads, slots;
  for (int i = 0; i < faces; ++i) {
    const std::string x = std::to_string(i + 1);
    vertices += ",[" + x + ",0,0],[" + x + ",1,0]";
    const int at = 2 * i;
    quads += (i > 0 ? ",[" : "[") + std::to_string(at) + "," + std::to_string(at + 1) + "," +
             std::to_string(at + 3) + "," + std::to_string(at + 2) + "]";
    slots += i == 0 ? "0" : i % 2 == 0 ? ",0" : ",1";
  }
  return R"({"materials":[{"index":0,"name":"LensOn"},{"index":1,"name":"LensOff"}],)"
         R"("meshes":[{"vertices":[)" +
         vertices + R"(],"faces":[)" + quads + R"(],"face_materials":[)" + slots + "]}]}";
}

// A projector with one lens, a frame, a cap and a hood, all of them modelled.
class Catalogue {
 public:
  Catalogue() : database(folder_.Path() / "projectors.db") {
    CreateEmptyCatalogue(database.Path());
    sqlite3* file = nullptr;
    sqlite3_open(database.Path().c_str(), &file);
    const auto run = [&](const std::string& sql) {
      if (sqlite3_exec(file, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK) return;
      throw std::runtime_error(sqlite3_errmsg(file));
    };
    const auto add_model = [&](const std::string& name, int faces) {
      run("INSERT INTO Model3D (Model3DName, FileFormat, ModelFile) VALUES ('" + name +
          "', 'json', '" + ModelText(faces) + "')");
    };
    add_model("body", 20000);
    add_model("lens", 5000);
    add_model("frame", 5000);
    add_model("cap", 500);
    add_model("hood", 500);
    run("INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref, MatrixH, MatrixV, Model3DName, "
        "IdPbrMaterial)"
        " VALUES (1, 1, 'Large venue projector', 'PJ-1', 1920, 1200, 'body', 1)");
    run("INSERT INTO Lenses (IdLens, Label, Model3DName) VALUES (1, 'Zoom lens', 'lens')");
    run("INSERT INTO Relations (IdProjector, IdLens, CommercialRatioMin, CommercialRatioMax,"
        " FormulaRatioLWSW, FormulaRatioLTSW) VALUES (1, 1, 0.8, 1.2,"
        " '(L-0,0475)/(0,6842*L+0,0113)', '(L-0,0512)/(0,9641*L+0,0113)')");
    run("DELETE FROM AccessoryType; INSERT INTO AccessoryType VALUES (1, 'Cap'), (2, 'Hood')");
    run("INSERT INTO PbrMaterial (IdPbrMaterial, Label) VALUES (1, 'Painted steel'),"
        " (2, 'LensBody'), (3, 'LensOff'), (4, 'LensOn')");
    run("INSERT INTO Accessories (IdAccessory, Label, IdAccessoryType, Model3DName, IdPbrMaterial)"
        " VALUES (1, 'Stacking frame', 0, 'frame', 1), (2, 'Lens cap', 1, 'cap', 1),"
        " (3, 'Light hood', 2, 'hood', 1)");
    run("INSERT INTO AccessoryFrame (IdAccessory, IdFrameType) VALUES (1, 1)");
    run("INSERT INTO ProjectorAccessories (IdProjector, IdAccessory) VALUES (1, 1), (1, 2), (1, "
        "3)");
    sqlite3_close(file);
    if (!database.Open()) throw std::runtime_error(database.Error());
  }

  ProjectorChoices Choices() const {
    return {.model = 1,
            .lens = 1,
            .frame = ChoiceIdFromDatabaseId(kFrame),
            .accessory = ChoiceIdFromDatabaseId(kHood)};
  }

 private:
  ScratchFolder folder_;

 public:
  ProjectorDatabase database;
};

void Fill(benchmark::State& state) {
  const Catalogue catalogue;
  const ProjectorChoices choices = catalogue.Choices();
  const auto first = FillSettingsFromDatabase(&catalogue.database, choices);
  if (!first || !first->HasBodyMesh || !first->HasLensMesh || !first->FrameHasMesh ||
      first->Caps.size() != 1 || !first->HasHandAccessory) {
    state.SkipWithError("not the projector that was meant");
  }
  for (auto _ : state) {
    benchmark::DoNotOptimize(FillSettingsFromDatabase(&catalogue.database, choices));
  }
  state.counters["allowed"] = 5;
}
BENCHMARK(Fill)->Name("settings/fill");

// What the fill looks up in the catalogue, without making anything of it.
void LookUp(benchmark::State& state) {
  const Catalogue catalogue;
  const ProjectorDatabase& database = catalogue.database;
  FillSettingsFromDatabase(&database, catalogue.Choices());
  for (auto _ : state) {
    benchmark::DoNotOptimize(database.FindProjector(1));
    benchmark::DoNotOptimize(database.FindRelation(1, 1));
    const RelationRow* relation = database.FindRelation(1, 1);
    benchmark::DoNotOptimize(database.Derived().Find<ProjectorSettings>(relation));
    // The accessories that the projector offers.
    for (const ProjectorAccessoryRow* offered : database.ProjectorAccessoriesOf(1)) {
      const AccessoryRow* accessory = database.FindAccessory(offered->IdAccessory);
      benchmark::DoNotOptimize(database.FindAccessoryType(accessory->IdAccessoryType));
      if (const AccessoryFrameRow* frame = database.AccessoryFrameOf(accessory->IdAccessory)) {
        benchmark::DoNotOptimize(database.FindFrameType(frame->IdFrameType));
      }
      benchmark::DoNotOptimize(database.ConflictTypeOf(1, 1, accessory->IdAccessory));
    }
    // Those that are mounted: here all of them.
    for (const std::int32_t id : {kFrame, kCap, kHood}) {
      const AccessoryRow* accessory = database.FindAccessory(id);
      if (id == kFrame) benchmark::DoNotOptimize(database.AccessoryFrameOf(id));
      benchmark::DoNotOptimize(database.FindPbrMaterial(accessory->IdPbrMaterial));
      // The model is asked for by the material, by the measure and by the host's mesh.
      const ModelMesh* mesh = nullptr;
      for (int i = 0; i < 3; ++i) {
        benchmark::DoNotOptimize(mesh = database.GetModel3D(accessory->Model3DName));
      }
      if (id == kFrame) benchmark::DoNotOptimize(database.Derived().Find<ModelExtents>(mesh));
      benchmark::DoNotOptimize(database.Derived().Find<MeshArrays>(mesh));
    }
  }
}
BENCHMARK(LookUp)->Name("settings/fill/yardstick");

}  // namespace
}  // namespace kavel
