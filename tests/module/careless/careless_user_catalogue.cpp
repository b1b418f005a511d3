// How the careless user picks from the catalogue, and replaces it while it is in use.
#include <fstream>
#include <stdexcept>

#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "engine/catalogue/storage/database_writer.h"
#include "host/driver/edits.h"
#include "host/loop/background_work.h"
#include "host/loop/events.h"
#include "host/loop/loop.h"
#include "host/plugins/command_data.h"
#include "host/system/answers.h"
#include "plugin/projector/projector.h"
#include "plugin/search/search.h"
#include "plugin/update/update.h"
#include "tests/module/careless/careless_user.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// How a later edition differs from the sample catalogue. Scenes and windows may be using the rows.
constexpr const char* kChanges[] = {
    "",
    "DELETE FROM Projectors WHERE IdProjector % 3 = 0",
    "DELETE FROM Lenses WHERE IdLens % 2 = 0; DELETE FROM Accessories",
    "DELETE FROM Relations WHERE (IdProjector + IdLens) % 2 = 0; DELETE FROM Model3D",
    "UPDATE Projectors SET LumensNormalISO = 9000, LumensNormalANSI = 9000, Depth = 2 * Depth",
};

std::string EditionWith(const char* changes) {
  const ScratchFolder folder;
  const std::filesystem::path file =
      folder.Write("edition", ReadWholeFile(BuildFolder() / "data/db/projectors.db"));
  ProjectorDatabaseWriter writer(file);
  std::string error;
  if (!writer.Open(&error) || !writer.Exec(changes, &error)) throw std::runtime_error(error);
  writer.Close();
  return ReadWholeFile(file);
}

}  // namespace

void CarelessUser::InstallCatalogue() {
  const DatabaseFiles files = GetDatabaseDirectory();
  std::filesystem::create_directories(files.Folder());
  std::filesystem::copy_file(BuildFolder() / "data/db/projectors.db", files.database);
  // Without the sample to fall back on, a damaged file leaves the module with no catalogue.
  DatabaseService::Instance().SetCandidatePaths({files.database});
}

std::string CarelessUser::PublishEdition() {
  const std::string version = std::to_string(++editions_);
  site_.Publish({.version = version, .catalogue = EditionWith(dice_.Pick(kChanges))});
  return version;
}

bool CarelessUser::BrowseCatalogue() {
  if (IsSceneFull()) Delete();
  const std::size_t before = CollectSceneProjectors(host::GetActiveDocument()).size();
  host::CallCommand(kCatalogCommand);
  return CollectSceneProjectors(host::GetActiveDocument()).size() > before;
}

bool CarelessUser::ForceUpdate() {
  const std::string version = PublishEdition();
  host::CallCommand(kForceDatabaseUpdateCommand);
  const std::string said = host::ShownTexts(host::PromptKind::kMessage).back();
  if (said != DatabaseReadyText(version)) throw std::runtime_error(said);
  return true;
}

// The scene and the windows read the catalogue while a module thread replaces it.
bool CarelessUser::UpdateInBackground() {
  const std::string version = PublishEdition();
  StartUpdateCheck();
  for (int i = 0; i < 3; ++i) {
    MarkAllGeneratorsDirty(host::GetActiveDocument());
    host::EventAdd();
    host::RunTurn();
  }
  host::RunUntilWorkIsDone();
  return QueryDatabaseUpdateState().local_version == version;
}

// By hand: with another edition, with rubbish, or with nothing.
bool CarelessUser::ReplaceCatalogueFile() {
  const std::filesystem::path file = GetDatabaseDirectory().database;
  std::filesystem::remove(file);
  if (!dice_.OneIn(4)) {
    std::ofstream(file, std::ios::binary)
        << (dice_.OneIn(3) ? dice_.Text() : EditionWith(dice_.Pick(kChanges)));
  }
  DatabaseService::Instance().Reset();
  for (host::BaseDocument* document : documents_) MarkAllGeneratorsDirty(document);
  return true;
}

void CarelessUser::LeaveWorkPending() {
  PrepareAnswers();
  host::CreateObject(*host::GetActiveDocument(), kProjectorObject);
  host::RunTurn();
  PublishEdition();
  StartUpdateCheck();
  host::ResetPrompts();
}

}  // namespace kavel
