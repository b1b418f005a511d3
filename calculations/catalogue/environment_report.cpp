/*
 * Assembles one JSON report on the catalogue and its update state, and answers two catalogue
 * queries by name. BuildEnvReport resolves the candidate paths, takes a shared pointer to the open
 * catalogue and lends the catalogue to the helpers. The state, the feed addresses and the version
 * check are written with or without a catalogue, while the sweeps over brands and models need one.
 * Brand cycles and frames are asked through GeneratorHookL10, so they have the same form as the
 * answers to the named queries.
 */
#include "calculations/catalogue/environment_report.h"

#include <vector>

#include "calculations/calculation.h"
#include "calculations/catalogue_calculation.h"
#include "engine/catalogue/database_candidates.h"
#include "engine/catalogue/database_service.h"
#include "engine/catalogue/queries.h"
#include "engine/search/accessory_conflicts.h"
#include "engine/update/feed.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/update/update.h"

namespace kavel {
namespace {

// Each item is an [id, label] pair, in the order that ProjectorCycle returns.
Json ModelCycle(const Json& input, const ProjectorDatabase& database) {
  Json items = Json::array();
  for (const LookupRow& model : ProjectorCycle(database, JsonIntegerAt(input, "brand"))) {
    items.push_back(Json::array({model.Id, model.Label}));
  }
  return items;
}

Json StackingFrame(const Json& input, const ProjectorDatabase& database) {
  const std::int32_t projector = JsonIntegerAt(input, "projector");
  const auto [accessory, frame] = FrameOf(database, projector, JsonIntegerAt(input, "accessory"));
  // A JSON null stands for "no such frame". Frames relies on it to drop the combination, and
  // `accessory` is read only after this test.
  if (frame == nullptr) return nullptr;
  return {{"accessory", accessory->IdAccessory},
          {"ref", accessory->Ref},
          {"label", accessory->Label},
          {"table", frame->StackMaxTableMount},
          {"ceiling", frame->StackMaxCeilingMount}};
}

// Two paths are reported because they come from different sources: "resolved" from the candidate
// list, "shared_path" from the plugin's own setting. The schema is tested only on a path that was
// found, and the version is read from the shared one.
Json ServiceState(const DatabaseResolution& resolution, const ProjectorDatabase* database) {
  const bool found = resolution.status == DatabaseResolution::kFound;
  const std::filesystem::path open = GetProjectorDatabasePath();
  return {{"found", found},
          {"resolved", resolution.path.string()},
          {"shared_path", open.string()},
          {"loaded", database != nullptr},
          {"version", InstalledDatabaseVersion(open)},
          {"schema_supported", found && IsDatabaseSchemaSupported(resolution.path)},
          {"projectors", database != nullptr ? database->Projectors().size() : 0},
          {"brands", database != nullptr ? database->Brands().size() : 0}};
}

Json VersionCheck() {
  const DatabaseUpdateState state = QueryDatabaseUpdateState();
  return {{"ok", state.ok},
          {"has_update", state.update_available},
          {"requires_plugin_update", state.requires_newer_plugin},
          {"local", state.local_version},
          {"remote", state.remote_version},
          {"error", state.error},
          {"shows_403_text", state.refused}};
}

Json Cycles(const ProjectorDatabase& database) {
  Json cycles = Json::array();
  for (const std::int32_t brand : BrandProbes(database)) {
    cycles.push_back({{"brand", brand},
                      {"items", GeneratorHookL10("ProjectorCycle", {{"brand", brand}}, database)}});
  }
  return cycles;
}

// Tries the stray ids, then the accessories offered for this projector, then the whole accessory
// table. Duplicates are kept, so an id in both lists yields its frame twice.
Json Frames(const ProjectorDatabase& database, std::int32_t projector) {
  std::vector<std::int32_t> accessories = StrayIds();
  for (const ProjectorAccessoryRow* offer : database.ProjectorAccessoriesOf(projector)) {
    accessories.push_back(offer->IdAccessory);
  }
  for (const AccessoryRow& row : database.Accessories()) accessories.push_back(row.IdAccessory);
  Json frames = Json::array();
  for (const std::int32_t accessory : accessories) {
    Json frame =
        GeneratorHookL10("FrameOf", {{"projector", projector}, {"accessory", accessory}}, database);
    // Combinations without a frame leave no trace in the result, so its length says nothing about
    // how many were tried.
    if (!frame.is_null()) frames.push_back(std::move(frame));
  }
  return frames;
}

Json AccessoriesByLens(const ProjectorDatabase& database, std::int32_t projector) {
  // Lens 0 stands for no lens and comes first, so a projector without lenses still gets one list.
  std::vector<std::int32_t> lenses = {0};
  for (const LensRow* lens : database.LensesOfProjector(projector)) lenses.push_back(lens->IdLens);
  Json lists = Json::array();
  for (const std::int32_t lens : lenses) {
    Json rows = Json::array();
    for (const LabelledAccessory& row : ListAccessoriesWithConflicts(database, projector, lens)) {
      rows.push_back(Json::array({row.accessory, row.conflict}));
    }
    // The entry is added even when `rows` is empty, which keeps one entry per lens tried.
    lists.push_back({{"lens", lens}, {"rows", std::move(rows)}});
  }
  return lists;
}

Json Models(const ProjectorDatabase& database) {
  Json models = Json::array();
  for (const ProjectorRow& projector : database.Projectors()) {
    models.push_back({{"id", projector.IdProjector},
                      {"frames", Frames(database, projector.IdProjector)},
                      {"accessories", AccessoriesByLens(database, projector.IdProjector)}});
  }
  return models;
}

}  // namespace

Json GeneratorHookL10(const std::string& name, const Json& input,
                      const ProjectorDatabase& database) {
  static constexpr CatalogueCalculation kCalculations[] = {
      {"ProjectorCycle", ModelCycle},
      {"FrameOf", StackingFrame},
  };
  return Calculate(kCalculations, "generator: no L10 function ", name, input, database);
}

Json BuildEnvReport() {
  const DatabaseResolution resolution =
      ResolveDatabaseCandidates(DatabaseService::Instance().CandidatePaths());
  // Held until the report is finished, because the helpers below work on a raw pointer and
  // references to this catalogue.
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  Json report;
  report["db"] = ServiceState(resolution, database.get());
  report["feed"] = {{"prod", DatabaseFeedUrl(UpdateChannel::kProduction)},
                    {"beta", DatabaseFeedUrl(UpdateChannel::kBeta)}};
  report["version_check"] = VersionCheck();
  // Without a catalogue, "cycles" and "models" are absent rather than empty.
  if (database != nullptr) {
    report["cycles"] = Cycles(*database);
    report["models"] = Models(*database);
  }
  return report;
}

}  // namespace kavel
