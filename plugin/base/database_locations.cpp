#include "plugin/base/database_locations.h"

#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "plugin/base/root_path.h"

namespace kavel {
namespace {

constexpr char kBesideModule[] = "modules/common_dreul/data/db/projectors.db.enc";

}  // namespace

void RegisterDatabaseLocations() {
  std::vector<std::filesystem::path> paths;
  if (!GetPluginRootPath().empty()) {
    paths.push_back(std::filesystem::path(GetPluginRootPath()) / kBesideModule);
  }
  paths.push_back(BuildFolder() / "data/db/projectors.db");
  DatabaseService::Instance().SetCandidatePaths(std::move(paths));
}

}  // namespace kavel
