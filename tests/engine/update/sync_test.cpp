// Syncs that succeed, and how they choose what to download.
#include "engine/base/hex.h"
#include "engine/base/save_file.h"
#include "engine/catalogue/database_service.h"
#include "engine/catalogue/textures.h"
#include "tests/engine/catalogue/packed.h"
#include "tests/engine/update/sync_fixture.h"

namespace kavel {
namespace {

namespace fs = std::filesystem;

const std::string kRename =
    R"({"changes": [{"op": "update_brand", "row": {"id_brand": 1, "label": "Patched"}},
                    {"op": "insert_brand", "row": {"id_brand": 2, "label": "Second"}}]})";

TEST_F(SyncTest, InstallsTheFirstCatalogueAndThenFindsItCurrent) {
  const std::string hash = site_.Publish({"1.9", old_});
  DatabaseSyncResult result = RunDatabaseSync({.files = files_, .update_check_enabled = false});
  EXPECT_EQ(result.message, "Projector database ready (version 1.9).");
  EXPECT_TRUE(result.ok && result.database_missing && result.database_changed);
  EXPECT_EQ(result.http_status, 200);
  EXPECT_EQ(Brands(), "Old");
  EXPECT_EQ(ReadWholeFile(files_.manifest), "version=1.9\nsha256=" + hash +
                                                "\nsize_bytes=" + std::to_string(old_.size()) +
                                                "\nencrypted=0\nschema=1.10\n");
  EXPECT_EQ(ReadWholeFile(files_.ReleasePath()),
            ReadWholeFile(site_.FeedFolder() / "projectors.manifest"));
  EXPECT_EQ(Snapshot().size(), 4u);  // with the lock file, and without the private folder

  site_.server.TakeLog();
  result = Sync();
  EXPECT_TRUE(result.ok);
  EXPECT_FALSE(result.database_missing || result.database_changed);
  EXPECT_FALSE(Contains(site_.server.TakeLog(), ".bin"));

  result = RunDatabaseSync({.files = files_, .update_check_enabled = false});
  EXPECT_TRUE(result.ok && result.skipped);
  EXPECT_EQ(result.version, "1.9");
  EXPECT_EQ(result.message, "Update check skipped: switched off in the preferences.");
  EXPECT_EQ(site_.server.TakeLog(), "");
}

TEST_F(SyncTest, DecidesByVersionPayloadAndTheInstalledFile) {
  struct Case {
    const char* what;
    std::string version;
    std::function<void()> spoil;
    bool update;
  };
  const auto nothing = [] {};
  const Case cases[] = {
      {"newer, numerically", "1.10", nothing, true},
      {"the same with another payload", "1.9.0", nothing, true},
      {"older", "1.8", nothing, false},
      {"older, but the file is damaged", "1.8", [&] { fs::resize_file(files_.database, 99); },
       true},
      {"older, but the file is missing", "1.8", [&] { fs::remove(files_.database); }, true},
      {"older, but there is no manifest", "1.8", [&] { fs::remove(files_.manifest); }, true},
      {"the installed version is no number", "0",
       [&] {
         ASSERT_TRUE(SaveFile(files_.manifest, "version=9-dev\n" + ReadWholeFile(files_.manifest)));
       },
       true},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.what);
    InstallOld();
    test.spoil();
    site_.Publish({test.version, new_});
    const auto before = Snapshot();
    const DatabaseUpdateCheck check = CheckDatabaseUpdate(UpdateChannel::kProduction, files_);
    EXPECT_TRUE(check.ok) << check.error;
    EXPECT_EQ(check.update_available, test.update);
    EXPECT_EQ(check.remote_version, test.version);
    EXPECT_EQ(Snapshot(), before);

    const DatabaseSyncResult result = Sync();
    EXPECT_EQ(result.state, UpdateState::kOk) << result.message;
    EXPECT_EQ(result.version, test.update ? test.version : "1.9");
    EXPECT_EQ(Brands(), test.update ? "New" : "Old");
    EXPECT_EQ(Snapshot() != before, test.update);
  }
}

TEST_F(SyncTest, ForcedInstallsAnOlderReleaseAndBetaHasItsOwnFeed) {
  InstallOld();
  site_.Publish({"1.0", new_});
  EXPECT_EQ(Sync(SyncMode::kForced).version, "1.0");
  EXPECT_EQ(Brands(), "New");

  site_.Publish({.version = "2", .catalogue = CatalogueWithBrand("Beta"), .folder = "test"});
  EXPECT_EQ(Sync().version, "1.0");
  EXPECT_EQ(RunDatabaseSync({UpdateChannel::kBeta, files_}).version, "2");
  EXPECT_EQ(Brands(), "Beta");
}

TEST_F(SyncTest, KeepsAnEncipheredCatalogueEnciphered) {
  const std::string base = InstallOld();
  const std::string hash = site_.Publish({.version = "2",
                                          .catalogue = new_,
                                          .enciphered = true,
                                          .delta = kRename,
                                          .delta_from = base});
  EXPECT_EQ(Sync().message,
            "The downloaded database cannot be used: no catalogue key is configured.");

  site_.Deploy("catalogue_key", HexOfBytes(kTestKey.key));
  site_.Deploy("catalogue_iv", HexOfBytes(kTestKey.iv));
  EXPECT_TRUE(Sync().database_changed);
  EXPECT_EQ(Brands(), "New");
  EXPECT_EQ(ReadWholeFile(files_.database), Enciphered(new_));
  EXPECT_TRUE(VerifyDatabaseFile(files_.manifest, files_.database));
  EXPECT_TRUE(Contains(ReadWholeFile(files_.manifest), "encrypted=1"));
  EXPECT_FALSE(Sync().database_changed);

  site_.Publish({.version = "3",
                 .catalogue = old_,
                 .enciphered = true,
                 .overrides = "sha256=" + Sha256Of(new_) + "\n"});
  EXPECT_EQ(Sync().message, "The downloaded database cannot be used: database hash mismatch.");

  site_.Publish({.version = "3", .catalogue = old_, .delta = kRename, .delta_from = hash});
  EXPECT_EQ(Sync().version, "3");
  EXPECT_FALSE(Contains(site_.server.TakeLog(), ".json"));

  site_.Publish({.version = "4", .catalogue = Packed(new_.substr(0, 5000)), .enciphered = true});
  EXPECT_PRED2(Contains, Sync().message, "malformed");
  site_.Publish({.version = "4", .catalogue = Packed(new_), .enciphered = true});
  EXPECT_EQ(Sync().version, "4");
  EXPECT_EQ(Brands(), "New");
}

TEST_F(SyncTest, AppliesOneDeltaAfterAnotherWithoutAFullDownload) {
  const std::string base = InstallOld();
  const std::string second =
      site_.Publish({.version = "2", .catalogue = new_, .delta = kRename, .delta_from = base});
  const DatabaseSyncResult result = Sync();
  EXPECT_EQ(result.change_count, 2) << result.message;
  EXPECT_EQ(result.version, "2");
  EXPECT_EQ(Brands(), "Patched,Second");
  EXPECT_TRUE(VerifyDatabaseFile(files_.manifest, files_.database));
  EXPECT_FALSE(Sync().database_changed);

  site_.Publish({.version = "3",
                 .catalogue = old_,
                 .delta = R"({"changes": [{"op": "delete_brand", "row": {"id_brand": 1}}]})",
                 .delta_from = second});
  EXPECT_EQ(Sync().change_count, 1);
  EXPECT_EQ(Brands(), "Second");
  EXPECT_FALSE(Contains(site_.server.TakeLog(), ".bin"));
}

TEST_F(SyncTest, DownloadsInFullWhenTheDeltaCannotBeUsed) {
  using Spoil = std::function<void(Publication&)>;
  const fs::path delta_file = site_.FeedFolder() / (Sha256Of(kRename) + ".json");
  struct Case {
    const char* what;
    bool tried;
    Spoil before_publishing;
    std::function<void()> after = [] {};
    SyncMode mode = SyncMode::kStartup;
  };
  const Spoil nothing = [](Publication&) {};
  const Case cases[] = {
      {"misfitting", true,
       [](Publication& p) {
         p.delta = R"({"changes": [{"op": "insert_brand", "row": {"id_brand": 2, "label": "B"}},
                                   {"op": "delete_lens", "row": {"id_lens": 7}}]})";
       }},
      {"leaves no projectors", true,
       [](Publication& p) {
         p.delta = R"({"changes": [{"op": "delete_projector", "row": {"id_projector": 1}}]})";
       }},
      {"altered", true, nothing,
       [&] {
         ASSERT_TRUE(
             SaveFile(delta_file, std::string(kRename).replace(kRename.find("Patch"), 1, "M")));
       }},
      {"absent", true, nothing, [&] { fs::remove(delta_file); }},
      {"for another release", false, [](Publication& p) { p.delta_from = Sha256Of("other"); }},
      {"for the same version", false, [](Publication& p) { p.version = "1.9"; }},
      {"too large", false, [](Publication& p) { p.overrides = "delta_bytes=16777217\n"; }},
      {"no release is kept", false, nothing, [&] { fs::remove(files_.ReleasePath()); }},
      {"the file is damaged", false, nothing,
       [&] { ASSERT_TRUE(SaveFile(files_.database, new_)); }},
      {"the file has another version than the release", false, nothing,
       [&] {
         ASSERT_TRUE(SaveFile(files_.manifest, "version=1.8\n" + ReadWholeFile(files_.manifest)));
       }},
      {"forced", false, nothing, [] {}, SyncMode::kForced},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.what);
    Publication next = {
        .version = "2", .catalogue = new_, .delta = kRename, .delta_from = InstallOld()};
    test.before_publishing(next);
    site_.Publish(next);
    test.after();
    const DatabaseSyncResult result = Sync(test.mode);
    EXPECT_TRUE(result.ok) << result.message;
    EXPECT_EQ(result.change_count, 0);
    EXPECT_EQ(Brands(), "New");
    EXPECT_EQ(Contains(site_.server.TakeLog(), ".json"), test.tried);
  }
}

TEST_F(SyncTest, ReplacesLinksAndJournalsButNotWhatTheyPointTo) {
  const std::string base = InstallOld();
  const DatabaseFiles shipped = DatabaseFilePaths(folder_.Path());
  for (const auto member : {&DatabaseFiles::database, &DatabaseFiles::manifest}) {
    fs::rename(files_.*member, shipped.*member);
    fs::create_symlink(shipped.*member, files_.*member);
  }
  fs::remove(files_.ReleasePath());
  EXPECT_FALSE(Sync().database_changed);  // its own digest is the payload's

  for (const char* suffix : {"-wal", "-shm", "-journal"}) {
    ASSERT_TRUE(SaveFile(files_.database.string() + suffix, "stale"));
  }
  site_.Publish({.version = "2", .catalogue = new_, .delta = kRename, .delta_from = base});
  EXPECT_EQ(Sync().change_count, 2);
  EXPECT_EQ(Snapshot().size(), 4u);
  EXPECT_EQ(Brands(), "Patched,Second");
  EXPECT_EQ(ReadWholeFile(shipped.database), old_);
  EXPECT_EQ(InstalledDatabaseVersion(shipped.database), "1.9");
}

TEST_F(SyncTest, ACatalogueThatIsStillHeldKeepsItsOwnModelsAndTextures) {
  site_.Deploy("catalogue_key", HexOfBytes(kTestKey.key));
  site_.Deploy("catalogue_iv", HexOfBytes(kTestKey.iv));
  DatabaseService& service = DatabaseService::Instance();
  service.SetCandidatePaths({files_.database});
  const auto install = [&](const std::string& name, bool enciphered) {
    const std::string assets = "INSERT INTO Texture VALUES (1, '" + name + "', '', x'01');" +
                               "INSERT INTO Model3D VALUES ('" + name + "', 'json', " +
                               R"('{"meshes": [{"vertices": [[0, 0, 0]]}]}'))";
    site_.Publish(
        {.version = "1", .catalogue = CatalogueWithBrand(name, assets), .enciphered = enciphered});
    EXPECT_TRUE(Sync().database_changed);
    return std::pair(name, service.Database());
  };
  for (const auto& [name, database] :
       {install("a", false), install("b", true), install("c", true), install("d", false)}) {
    TextureBlob texture;
    EXPECT_TRUE(database->ReadTexture(1, texture));
    EXPECT_EQ(texture.FileName, name);
    EXPECT_NE(database->GetModel3D(name), nullptr);
  }
  service.SetCandidatePaths({});
}

}  // namespace
}  // namespace kavel
