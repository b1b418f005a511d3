/*
 * Hands out the catalogue of the process-wide DatabaseService and lets a thread pin one result for
 * a while. HeldCatalogue counts its open scopes per thread; while the count is above zero,
 * GetProjectorDatabase serves the pointer that it stored at its first call.
 */
#include "plugin/base/catalogue_access.h"

#include <optional>

#include "engine/catalogue/database_service.h"
#include "engine/catalogue/queries.h"
#include "host/system/system.h"
#include "plugin/base/held_catalogue.h"
#include "plugin/base/threads.h"

namespace kavel {
namespace {

thread_local int open_holds = 0;
// The optional tells "not asked yet" from a stored null, so a missing catalogue is also remembered
// for the scope.
thread_local std::optional<std::shared_ptr<const ProjectorDatabase>> held_database;

std::shared_ptr<const ProjectorDatabase> ReadDatabase() {
  std::shared_ptr<const ProjectorDatabase> database = DatabaseService::Instance().Database();
  for (const std::string& failure : DatabaseService::Instance().TakeFailures()) {
    host::ConsoleWarn(host::FormatText("[Projector] catalogue not opened: @", {failure}));
  }
  return database;
}

}  // namespace

HeldCatalogue::HeldCatalogue() {
  ++open_holds;
}

HeldCatalogue::~HeldCatalogue() {
  // With two nested scopes the count goes 2, 1, 0, and only the outermost one drops the pointer.
  if (--open_holds == 0) held_database.reset();
}

std::shared_ptr<const ProjectorDatabase> GetProjectorDatabase() {
  if (open_holds == 0) return ReadDatabase();
  if (!held_database) held_database = ReadDatabase();
  return *held_database;
}

std::filesystem::path GetProjectorDatabasePath() {
  return DatabaseService::Instance().DatabasePath();
}

void PrefetchLensModelsAsync(std::int32_t projector, std::int32_t lens) {
  if (!DatabaseService::Instance().ClaimPrefetch(projector)) return;
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  if (database == nullptr) return;
  // The shared pointer is captured by value, so the rows stay alive on the thread even if an
  // update replaces the catalogue.
  StartModuleThread([database, projector, lens](std::stop_token stop) {
    PreloadLensModels(*database, projector, lens, [&] { return stop.stop_requested(); });
  });
}

}  // namespace kavel
