/*
 * Checks the service that opens the first usable catalogue from a list of paths and swaps it when
 * the file changes. Setting the paths opens nothing; asking for the database does, and each later
 * request may notice a changed, broken or removed file. A broken replacement leaves the loaded
 * catalogue in service, whereas a removed file makes the service move on to the next path. The
 * threaded tests hold this to account while several readers ask at once. The last test covers the
 * stateless search for a candidate path.
 */
#include "engine/catalogue/database_service.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/base/save_file.h"
#include "engine/catalogue/database_candidates.h"
#include "tests/engine/catalogue/packed.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/support/cipher.h"

namespace kavel {
namespace {

using Texts = std::vector<std::string>;

// Asking for the brand is what makes the service open or refresh its catalogue, so the order of
// these calls matters in the tests. The local pointer holds the catalogue while the label is
// copied.
std::string Brand(DatabaseService& service) {
  const auto database = service.Database();
  return database == nullptr ? "none" : database->Brands().at(0).Label;
}

TEST(DatabaseService, OpensTheFirstUsableCandidate) {
  const ScratchCatalogue good(OneBrand("good"));
  const ScratchCatalogue other(OneBrand("other"));
  // A user version of 2001 is read as schema 2.1, which the service refuses.
  const ScratchCatalogue newer("CREATE TABLE t (a); PRAGMA user_version = 2001;");
  const auto text = good.Write("text", "no catalogue");
  DatabaseService service;
  EXPECT_EQ(Brand(service), "none");
  EXPECT_EQ(service.DatabasePath(), "");

  const std::vector<std::filesystem::path> paths = {
      good.Folder(), good.Folder() / "missing", newer.Path(), text, good.Path(), other.Path()};
  service.SetCandidatePaths(paths);
  EXPECT_EQ(service.CandidatePaths(), paths);
  EXPECT_EQ(service.DatabasePath(), "");
  EXPECT_EQ(Brand(service), "good");
  EXPECT_EQ(service.DatabasePath(), good.Path());
  const std::string newer_failure = newer.Path().string() + ": unsupported catalogue schema 2.1";
  // The folder and the missing path are passed over without a message. The text file isn't a plain
  // database, so it is taken for an enciphered one and fails for want of a key.
  EXPECT_EQ(service.TakeFailures(),
            (Texts{newer_failure, text.string() + ": no catalogue key is configured"}));
  // A second request returns the very same object, so an unchanged file isn't loaded again.
  EXPECT_EQ(service.Database(), service.Database());

  service.SetCandidatePaths({newer.Path()});
  EXPECT_EQ(Brand(service), "none");
  // Changing the paths doesn't make a known failure news again.
  EXPECT_EQ(service.TakeFailures(), Texts{}) << "told already";
}

TEST(DatabaseService, ClaimsAProjectorOnceForEachCatalogue) {
  const ScratchCatalogue file(OneBrand("a"));
  DatabaseService service;
  service.SetCandidatePaths({file.Path()});
  // A claim needs no open catalogue, and opening one afterwards doesn't release it. Reset does,
  // and so does setting the paths, even to the same list. Ids of 0 and below can't be claimed.
  EXPECT_TRUE(service.ClaimPrefetch(4));
  EXPECT_EQ(Brand(service), "a");
  EXPECT_FALSE(service.ClaimPrefetch(4));
  EXPECT_TRUE(service.ClaimPrefetch(5));
  EXPECT_FALSE(service.ClaimPrefetch(0));
  EXPECT_FALSE(service.ClaimPrefetch(-1));
  service.Reset();
  EXPECT_TRUE(service.ClaimPrefetch(4));
  service.SetCandidatePaths({file.Path()});
  EXPECT_TRUE(service.ClaimPrefetch(4));
}

TEST(DatabaseService, KeepsTheCatalogueWhenItsNewFileIsBad) {
  const TestDeployment deployment;
  deployment.SetKey();
  const ScratchCatalogue file(OneBrand("old"));
  const ScratchCatalogue other(OneBrand("other"));
  // The additional table takes a page of its own, so the replacement differs from the old file in
  // size as well as in content.
  const ScratchCatalogue next(OneBrand("new") + "CREATE TABLE more (a);");
  const std::string cipher = Enciphered(next.Bytes());
  // The container announces one byte more than it holds, so decryption and inflation succeed and
  // only the length check fails.
  const std::string packed = Packed(next.Bytes(), next.Bytes().size() + 1);
  const auto path = file.Write("enciphered", Enciphered(file.Bytes()));
  DatabaseService service;
  service.SetCandidatePaths({path, other.Path()});
  ASSERT_EQ(Brand(service), "old");
  struct Case {
    std::string bytes;
    std::string error;
  };
  // Each broken file replaces the previous one at the same path. A message is expected only when
  // it differs from the one already told, so the shortened cipher text stays silent. The last case
  // keeps the database header but cuts the pages, and so fails only when it is read.
  for (const Case& test : {
           Case{Enciphered(next.Bytes(), {std::string(32, 'w'), kTestKey.iv}),
                "AES decryption failed"},
           Case{cipher.substr(0, cipher.size() - 100), ""},  // the same, told already
           Case{Enciphered(packed),
                "container announces " + std::to_string(next.Bytes().size() + 1) +
                    " bytes but inflated to " + std::to_string(next.Bytes().size())},
           Case{next.Bytes().substr(0, 5000), "database disk image is malformed"},
       }) {
    ASSERT_TRUE(SaveFile(path, test.bytes));
    // The second path holds a good catalogue, yet the service stays with the one it has loaded.
    EXPECT_EQ(Brand(service), "old") << test.error;
    EXPECT_EQ(service.TakeFailures(),
              test.error.empty() ? Texts{} : Texts{path.string() + ": " + test.error});
    EXPECT_EQ(service.DatabasePath(), path);
  }
  // Earlier failures don't stop the same path from being tried again once its content is good.
  ASSERT_TRUE(SaveFile(path, cipher));
  EXPECT_EQ(Brand(service), "new");
  EXPECT_EQ(service.TakeFailures(), Texts{});

  // A vanished file, unlike a broken one, ends the service of its catalogue.
  std::filesystem::remove(path);
  EXPECT_EQ(Brand(service), "other");
  std::filesystem::remove(other.Path());
  EXPECT_EQ(Brand(service), "none");
}

TEST(DatabaseService, OpensAnEncipheredFileOnceItsKeyIsThere) {
  const TestDeployment deployment;
  const ScratchCatalogue file(OneBrand("secret"));
  DatabaseService service;
  service.SetCandidatePaths({file.Write("enciphered", Enciphered(file.Bytes()))});
  EXPECT_EQ(Brand(service), "none");
  // Neither the file nor the paths change here, so a failure for want of a key must not be
  // remembered as final.
  deployment.SetKey();
  EXPECT_EQ(Brand(service), "secret");
}

TEST(DatabaseService, ServesTheOldCatalogueWhileTheNewOneIsRead) {
  const ScratchCatalogue file(OneBrand("old"));
  DatabaseService service;
  service.SetCandidatePaths({file.Path()});
  ASSERT_EQ(Brand(service), "old");
  // The change is complete before the lock is taken, so the readers already face a newer file that
  // they can't read yet.
  file.Run("UPDATE Brands SET Label = 'new'; CREATE TABLE more (a);");

  // This writer's lock blocks any reader of the file.
  sqlite3* writer = nullptr;
  ASSERT_EQ(sqlite3_open(file.Path().c_str(), &writer), SQLITE_OK);
  ASSERT_EQ(sqlite3_exec(writer, "BEGIN EXCLUSIVE", nullptr, nullptr, nullptr), SQLITE_OK);
  // A reader counts old answers until it gets another one. Reaching 1000 while the lock is held
  // shows that callers aren't all waiting for the new file; otherwise the count would stall.
  std::atomic<int> old = 0;
  std::atomic<int> fresh = 0;
  std::vector<std::thread> readers;
  for (int i = 0; i < 4; ++i) {
    readers.emplace_back([&] {
      while (Brand(service) == "old") ++old;
      ++fresh;
    });
  }
  while (old < 1000) std::this_thread::yield();
  EXPECT_EQ(fresh, 0);
  sqlite3_exec(writer, "COMMIT", nullptr, nullptr, nullptr);
  sqlite3_close(writer);
  for (std::thread& reader : readers) reader.join();
  EXPECT_EQ(Brand(service), "new");
}

TEST(DatabaseService, IsReplacedUnderRunningReaders) {
  constexpr int kVersions = 30;
  const ScratchFolder folder;
  const auto path = folder.Path() / "projectors.db";
  const auto install = [&](int version) {
    // The brand count equals the version, which exposes a mixed or freed catalogue.
    std::string sql = OneBrand(std::to_string(version));
    // Version 3, for example, holds one brand named 3 and two named 0.
    for (int i = 1; i < version; ++i) sql += "INSERT INTO Brands VALUES (1, '0');";
    ASSERT_TRUE(SaveFile(path, ScratchCatalogue(sql).Bytes()));
  };
  install(1);
  DatabaseService service;
  service.SetCandidatePaths({path});
  std::vector<std::thread> readers;
  for (int i = 0; i < 4; ++i) {
    readers.emplace_back([&] {
      // A reader may miss versions but must never go back to an earlier one, and it stops once it
      // has seen version 30. Count and label are taken from one held pointer, so they must agree
      // even if a newer catalogue is installed in between.
      for (int seen = 0; seen < kVersions;) {
        const auto database = service.Database();
        ASSERT_NE(database, nullptr);
        const int version = static_cast<int>(database->Brands().size());
        EXPECT_GE(version, seen);
        EXPECT_EQ(database->Brands().back().Label, std::to_string(version));
        seen = version;
      }
    });
  }
  for (int version = 2; version <= kVersions; ++version) install(version);
  for (std::thread& reader : readers) reader.join();
}

TEST(DatabaseCandidates, TakesTheFirstFileThatOpensElseTheFirstOfAReadableSchema) {
  const ScratchCatalogue good(OneBrand("good"));
  const ScratchCatalogue newer("CREATE TABLE t (a); PRAGMA user_version = 3001;");
  const auto enciphered = good.Write("enciphered", "not to be told");
  const auto missing = good.Folder() / "missing";

  std::vector<std::filesystem::path> candidates = {good.Folder(), missing, newer.Path(), enciphered,
                                                   good.Path()};
  // The first round has both files and picks the good one although the unreadable one stands
  // before it. Removing the last entry leaves the unreadable file as the fallback for the second
  // round. The rejected schema is reported in both.
  for (const auto& path : {good.Path(), enciphered}) {
    const DatabaseResolution found = ResolveDatabaseCandidates(candidates);
    EXPECT_EQ(found.status, DatabaseResolution::kFound);
    EXPECT_EQ(found.path, path);
    EXPECT_EQ(found.rejected, std::vector{newer.Path()});
    EXPECT_EQ(found.rejected_major, 3);
    candidates.pop_back();
  }
  EXPECT_EQ(ResolveDatabaseCandidates({newer.Path()}).status,
            DatabaseResolution::kOnlyOtherSchemas);
  EXPECT_EQ(ResolveDatabaseCandidates({missing}).status, DatabaseResolution::kNothingExists);

  // Only a schema that can be read and doesn't fit counts as unsupported; an unreadable or missing
  // file passes.
  EXPECT_TRUE(IsDatabaseSchemaSupported(good.Path()));
  EXPECT_TRUE(IsDatabaseSchemaSupported(enciphered));
  EXPECT_TRUE(IsDatabaseSchemaSupported(missing));
  EXPECT_FALSE(IsDatabaseSchemaSupported(newer.Path()));
}

}  // namespace
}  // namespace kavel
