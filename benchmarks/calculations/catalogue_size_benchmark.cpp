// How the sweeps and the optics update scale with the size of the catalogue.
#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include <stdexcept>
#include <string>

#include "calculations/levels.h"
#include "calculations/scratch/objects.h"
#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "engine/catalogue/storage/schema.h"
#include "host/driver/session.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/parameters/parameters.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// The running module with a catalogue of `models` projectors, each with the same eight lenses and
// the same frame. A brand has 25 of them.
class CatalogueOfSize {
 public:
  explicit CatalogueOfSize(int models) {
    const std::filesystem::path path = folder_.Path() / "projectors.db";
    const std::string sql = R"(
        CREATE TEMP TABLE Ids AS WITH RECURSIVE Counted (n) AS
          (SELECT 1 UNION ALL SELECT n + 1 FROM Counted LIMIT )" +
                            std::to_string(models) + R"()
          SELECT n FROM Counted;
        INSERT INTO Brands (IdBrand, Label)
          SELECT n / 25, 'Brand ' || n FROM Ids WHERE n % 25 = 0;
        INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref, MatrixH, MatrixV, LumensNormalISO)
          SELECT n, (n + 24) / 25, 'Model ' || n, 'M' || n, 1920, 1200, 10000 FROM Ids;
        INSERT INTO Lenses (IdLens, Label, Ref) SELECT n, 'Lens ' || n, 'L' || n FROM Ids LIMIT 8;
        INSERT INTO Relations (IdProjector, IdLens, CommercialRatioMin, CommercialRatioMax)
          SELECT n, IdLens, 0.5 * IdLens, 0.7 * IdLens FROM Ids, Lenses;
        INSERT INTO Accessories (IdAccessory, Label) VALUES (1, 'Frame');
        INSERT INTO AccessoryFrame (IdAccessory, IdFrameType) VALUES (1, 1);
        INSERT INTO ProjectorAccessories (IdProjector, IdAccessory) SELECT n, 1 FROM Ids)";
    sqlite3* database = nullptr;
    const bool written =
        CreateEmptyCatalogue(path) && sqlite3_open(path.c_str(), &database) == SQLITE_OK &&
        sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
    sqlite3_close(database);
    session_.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
    DatabaseService::Instance().SetCandidatePaths({path});
    if (!written || GetProjectorDatabase() == nullptr) throw std::runtime_error("no catalogue");
  }

 private:
  ScratchFolder folder_;
  host::Session session_;
};

struct Sweep {
  const char* name;
  ParityLevelHandler level;
  int models;  // of the yardstick; enough to outweigh what the sweep does without the catalogue
};

constexpr Sweep kSweeps[] = {
    {"accessory_sweep", ParityLevelL7, 50},
    {"display_sweep", ParityLevelL8, 4000},
    {"sheet_sweep", ParityLevelL12, 200},
    {"gauge_sweep", GeneratorHookL14, 50},
};

void Scan(benchmark::State& state, const Sweep& sweep, int factor) {
  const CatalogueOfSize catalogue(factor * sweep.models);
  for (auto _ : state) {
    auto result = sweep.level("DbScan", Json::object());
    // Freeing the result is the caller's cost. It can take longer than the sweep, and more per node
    // the less of the tree fits in the processor's cache.
    state.PauseTiming();
    result = {};
    state.ResumeTiming();
  }
  if (factor > 1) state.counters["allowed"] = 5;
}

[[maybe_unused]] const bool sweeps_registered = [] {
  for (const Sweep& sweep : kSweeps) {
    const std::string name = std::string(sweep.name) + "/four_times_the_models";
    benchmark::RegisterBenchmark(name.c_str(), Scan, sweep, 4);
    benchmark::RegisterBenchmark((name + "/yardstick").c_str(), Scan, sweep, 1);
  }
  return true;
}();

// The update runs on every build, so it must not walk the catalogue.
template <int factor>
void Update(benchmark::State& state) {
  constexpr int kModels = 50 * factor;
  const CatalogueOfSize catalogue(kModels);
  const ScratchScene projector = AllocScratchProjector();
  host::BaseContainer& data = *projector.object.GetDataInstance();
  Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
  Set(data, PROJECTOR_MODEL, kModels);
  Set(data, PROJECTOR_LENS, 2);
  for (auto _ : state) BuildOpticsSummary(projector.object, nullptr, false);
  if (factor > 1) state.counters["allowed"] = 1.5;
}
BENCHMARK(Update<100>)->Name("optics_update/100_times_the_models");
BENCHMARK(Update<1>)->Name("optics_update/100_times_the_models/yardstick");

}  // namespace
}  // namespace kavel
