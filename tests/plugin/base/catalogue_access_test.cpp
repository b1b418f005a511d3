/*
 * Checks how the plugin reaches the catalogue: which candidate file it opens, what it prints about
 * one that it cannot use, and what it loads ahead in a thread. The DatabaseService is one instance
 * shared by all tests, so each test sets its own candidate paths. Tests that used scratch files
 * clear the paths at the end, because those files go away with them.
 */
#include "plugin/base/catalogue_access.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/catalogue/database_service.h"
#include "engine/catalogue/storage/schema.h"
#include "host/system/console.h"
#include "plugin/base/threads.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

TEST(CatalogueAccess, IsEmptyWithoutAUsableFile) {
  DatabaseService::Instance().SetCandidatePaths({"no such catalogue"});
  EXPECT_EQ(GetProjectorDatabase(), nullptr);
  EXPECT_TRUE(GetProjectorDatabasePath().empty());
  // With no catalogue to read from, the call has to return without harm.
  PrefetchLensModelsAsync(7, 1);
  EXPECT_FALSE(DatabaseService::Instance().ClaimPrefetch(7));
}

TEST(CatalogueAccess, PrintsOnceWhyAFileWasPassedOver) {
  const ScratchCatalogue good(OneBrand("good"));
  // The file begins like a SQLite database but stops there, so it is found and then fails to open.
  const auto damaged = good.Write("damaged", "SQLite format 3");
  DatabaseService::Instance().SetCandidatePaths({damaged, good.Path()});
  host::ClearConsole();
  for (int attempt = 0; attempt < 2; ++attempt) {
    EXPECT_NE(GetProjectorDatabase(), nullptr);
    // Dropping the open catalogue makes the second attempt go through the candidates again. It
    // meets the damaged file once more but must not print a second line.
    DatabaseService::Instance().Reset();
  }
  const std::string line = "[Projector] catalogue not opened: " + damaged.string() + ": ";
  ASSERT_EQ(host::ConsoleLines().size(), 1u);
  EXPECT_TRUE(host::ConsoleLines()[0].text.starts_with(line)) << host::ConsoleLines()[0].text;
  DatabaseService::Instance().SetCandidatePaths({});
}

TEST(CatalogueAccess, PrefetchesTheModelsOfTheOtherLenses) {
  const ScratchCatalogue file;
  ASSERT_TRUE(CreateEmptyCatalogue(file.Path()));
  // Projector 7 has two lenses. Lens 1 is the mounted one, so only the model of lens 2 is to be
  // loaded ahead.
  file.Run(R"(
      INSERT INTO Lenses (IdLens, Label, Model3DName) VALUES (1, 'A', 'mounted'), (2, 'B', 'other');
      INSERT INTO Relations (IdProjector, IdLens) VALUES (7, 1), (7, 2);
      INSERT INTO Model3D (Model3DName, FileFormat, ModelFile)
          SELECT Model3DName, 'json', '{"meshes": [{"vertices": [[0, 0, 0]]}]}' FROM Lenses)");
  DatabaseService::Instance().SetCandidatePaths({file.Path()});
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  ASSERT_NE(database, nullptr);
  EXPECT_EQ(GetProjectorDatabasePath(), file.Path());

  // The thread holds the catalogue until it is done.
  const long holders = database.use_count();
  AllowModuleThreads();
  PrefetchLensModelsAsync(7, 1);
  while (database.use_count() > holders) std::this_thread::yield();
  EndModuleThreads();

  // With the rows gone, only a model already in memory can still be returned: "other" was loaded
  // ahead, "mounted" was not.
  file.Run("DELETE FROM Model3D");
  EXPECT_NE(database->GetModel3D("other"), nullptr);
  EXPECT_EQ(database->GetModel3D("mounted"), nullptr);
  DatabaseService::Instance().SetCandidatePaths({});
}

}  // namespace
}  // namespace kavel
