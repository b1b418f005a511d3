/*
 * Builds the catalogue's paths and hands them to the database service.
 */
#include "plugin/base/database_locations.h"

#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "engine/update/installed.h"
#include "plugin/base/root_path.h"

namespace kavel {

std::filesystem::path DatabaseFolder() {
  return std::filesystem::path(GetPluginRootPath()) / "modules/common_dreul/data/db";
}

void RegisterDatabaseLocations() {
  std::vector<std::filesystem::path> paths;
  // With an empty root the path would be relative to the working directory, so only the build
  // folder's candidate remains.
  if (!GetPluginRootPath().empty()) paths.push_back(DatabaseFilePaths(DatabaseFolder()).database);
  paths.push_back(BuildFolder() / "data/db/projectors.db");
  DatabaseService::Instance().SetCandidatePaths(std::move(paths));
}

}  // namespace kavel
