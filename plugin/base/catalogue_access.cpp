#include "plugin/base/catalogue_access.h"

#include "engine/catalogue/database_service.h"
#include "engine/catalogue/queries.h"
#include "plugin/base/threads.h"

namespace kavel {

std::shared_ptr<const ProjectorDatabase> GetProjectorDatabase() {
  return DatabaseService::Instance().Database();
}

std::filesystem::path GetProjectorDatabasePath() {
  return DatabaseService::Instance().DatabasePath();
}

void PrefetchLensModelsAsync(std::int32_t projector, std::int32_t lens) {
  if (!DatabaseService::Instance().ClaimPrefetch(projector)) return;
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  if (database == nullptr) return;
  StartModuleThread([database, projector, lens](std::stop_token stop) {
    PreloadLensModels(*database, projector, lens, [&] { return stop.stop_requested(); });
  });
}

}  // namespace kavel
