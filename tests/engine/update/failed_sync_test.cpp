// Whatever goes wrong, the installed catalogue stays usable.
#include <fcntl.h>
#include <sys/file.h>
#include <sys/wait.h>

#include <csignal>
#include <functional>
#include <future>

#include "engine/base/file_descriptor.h"
#include "engine/base/hex.h"
#include "engine/base/save_file.h"
#include "tests/engine/update/sync_fixture.h"

namespace {

int steps_until_kill = 0;  // 0: never

}  // namespace

// Replaces the system's call, so that a test can kill its process after any rename.
extern "C" int rename(const char* from, const char* to) noexcept {
  const int result = renameat(AT_FDCWD, from, AT_FDCWD, to);
  if (steps_until_kill > 0 && --steps_until_kill == 0) raise(SIGKILL);
  return result;
}

namespace kavel {
namespace {

namespace fs = std::filesystem;
using enum UpdateState;

class FailedSyncTest : public SyncTest {
 protected:
  void SetUp() override {
    InstallOld();
    untouched_ = Snapshot();
    payload_ = site_.FeedFolder() / (site_.Publish({"2", new_}) + ".bin");
  }

  void ExpectFailure(const DatabaseSyncResult& result, UpdateState state, const std::string& text) {
    EXPECT_FALSE(result.ok || result.database_changed) << text;
    EXPECT_EQ(result.state, state) << result.message;
    EXPECT_PRED2(Contains, result.message, text);
    EXPECT_EQ(result.requires_newer_plugin, state == kNewerFormat);
    EXPECT_EQ(result.already_running, state == kAlreadyRunning);
    EXPECT_EQ(Snapshot(), untouched_) << text;
  }

  // Starts a sync whose payload trickles in, and returns once its first bytes are saved.
  std::future<DatabaseSyncResult> StartSlowSync() {
    site_.Deploy("server_url", site_.server.Url() + "/slow");
    site_.Publish({"2", CatalogueWithBrand("New",
                                           "INSERT INTO Texture (FileData) "
                                           "VALUES (zeroblob(1000000))")});
    auto result = std::async(std::launch::async,
                             [this] { return Sync(SyncMode::kStartup, stop_.get_token()); });
    const fs::path download =
        files_.Folder() / ("projectors.update." + std::to_string(geteuid())) / "projectors.db.enc";
    std::error_code missing;
    while (result.wait_for(std::chrono::milliseconds(2)) == std::future_status::timeout &&
           (fs::file_size(download, missing) == 0 || missing)) {
    }
    return result;
  }

  // As waitpid gives it. The exit code is 0 when `succeeds` returns true.
  static int StatusOfChild(const std::function<bool()>& succeeds) {
    const pid_t child = fork();
    if (child == 0) _exit(succeeds() ? 0 : 1);
    int status = -1;
    waitpid(child, &status, 0);
    return status;
  }

  std::map<std::string, std::string> untouched_;
  fs::path payload_;
  std::stop_source stop_;
};

TEST_F(FailedSyncTest, SendsNothingWithoutLocationServerOrKey) {
  ExpectFailure(RunDatabaseSync({}), kNoLocation, "The database location is not set.");
  EXPECT_EQ(CheckDatabaseUpdate(UpdateChannel::kBeta, {.database = "x"}).state, kNoLocation);
  site_.Deploy("update_public_key", nullptr);
  ExpectFailure(Sync(), kFailed, "No update key is configured.");
  site_.Deploy("server_url", nullptr);
  ExpectFailure(Sync(), kFailed, "No update server is configured.");
  site_.WriteDeploymentFile("{");
  const std::string unreadable = "The deployment file " + std::string(std::getenv("KAVEL_CONFIG")) +
                                 " is ignored: it is not a valid JSON object.";
  ExpectFailure(Sync(), kFailed, unreadable);
  setenv("KAVEL_LICENSE_SERVER", site_.server.Url().c_str(), 1);
  ExpectFailure(Sync(), kFailed, unreadable);
  EXPECT_EQ(site_.server.TakeLog(), "");
}

TEST_F(FailedSyncTest, ReportsTheServersStatusAndFollowsNoRedirect) {
  for (const auto& [status, state] :
       {std::pair(403, kRefused), {404, kHttpError}, {302, kHttpError}}) {
    const std::string number = std::to_string(status);
    site_.Deploy("server_url", site_.server.Url() + "/" + number);
    const DatabaseSyncResult result = Sync();
    ExpectFailure(result, state,
                  "The server answered HTTP " + number + ". Ask your administrator.");
    EXPECT_EQ(result.http_status, status);
    const DatabaseUpdateCheck check = CheckDatabaseUpdate(UpdateChannel::kProduction, files_);
    EXPECT_FALSE(check.ok);
    EXPECT_EQ(check.state, state);
    EXPECT_EQ(check.error, result.message);
    EXPECT_EQ(check.local_version, "1.9");
  }
}

TEST_F(FailedSyncTest, TrustsNoOtherNameOrAuthority) {
  site_.Deploy("server_url", site_.server.UrlWithWrongName());
  ExpectFailure(Sync(), kNetworkFailure, "No trusted connection to https://localhost:");
  site_.Deploy("server_url", site_.server.Url());
  site_.Deploy("ca_bundle", nullptr);
  ExpectFailure(Sync(), kNetworkFailure, "unable to get local issuer certificate");
  site_.Deploy("ca_bundle", "/nowhere/ca.pem");
  ExpectFailure(Sync(), kNetworkFailure, "/nowhere/ca.pem cannot be read");
  EXPECT_EQ(site_.server.TakeLog(), "");
}

TEST_F(FailedSyncTest, RefusesWhatThePublisherDidNotSign) {
  const fs::path manifest = site_.FeedFolder() / "projectors.manifest";
  const fs::path signature = manifest.string() + ".sig";
  const auto flip = [](const fs::path& file) {
    std::string bytes = ReadWholeFile(file);
    bytes[bytes.size() / 2] ^= 1;
    ASSERT_TRUE(SaveFile(file, bytes));
  };
  const auto cut = [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) - 1); };
  // A sparse terabyte: reading it to its end would take hours.
  const auto endless = [](const fs::path& file) { fs::resize_file(file, 1ull << 40); };
  struct Case {
    void (*spoil)(const fs::path&);
    fs::path file;
    const char* text;
  };
  const Case cases[] = {
      {flip, manifest, "is not signed"},    {flip, signature, "is not signed"},
      {cut, signature, "is not signed"},    {endless, signature, "is not signed"},
      {endless, manifest, "is too long"},   {flip, payload_, "not have the checksum"},
      {cut, payload_, "not have the size"}, {endless, payload_, "not have the size"}};
  for (const Case& test : cases) {
    test.spoil(test.file);
    ExpectFailure(Sync(SyncMode::kForced), kFailed, test.text);
    site_.Publish({"2", new_});
  }
  site_.Deploy("update_public_key", HexOfBytes(std::string(32, 'k')));
  ExpectFailure(Sync(), kFailed, "is not signed");
}

TEST_F(FailedSyncTest, BoundsTheHeadersAndTrailersOfAnAnswer) {
  for (const char* place : {"/headers", "/trailers"}) {
    site_.Deploy("server_url", site_.server.Url() + place);
    ExpectFailure(Sync(), kFailed, "The server's manifest is too long.");
  }
}

TEST_F(FailedSyncTest, RefusesASignedReleaseThatIsNoGood) {
  const char* const newer_format =
      "The server database uses a newer format than this version of the plugin supports.";
  struct Case {
    std::string overrides;
    std::string catalogue;
    const char* text;
    UpdateState state = kFailed;
  };
  const Case cases[] = {
      {"channel=test\n", new_, "is not for the channel prod"},
      {"version=2.x\n", new_, "has no valid version"},
      {"version=2.\n", new_, "has no valid version"},
      {"payload_hash=../../secret\n", new_, "names no valid database"},
      {"payload_bytes=536870913\n", new_, "names no valid database"},
      {"size_bytes=1\n", new_, "database size mismatch"},
      {"sha256=00\n", new_, "database hash mismatch"},
      {"", "no catalogue at all", "not an SQLite file"},
      {"", new_.substr(0, new_.size() / 2), "malformed"},
      {"", CatalogueWithBrand("New", "DROP TABLE Projectors"), "it has no projectors"},
      {"", CatalogueWithBrand("New", "PRAGMA user_version=2000"), newer_format, kNewerFormat},
      {"schema=2.0\npayload_hash=\n", new_, newer_format, kNewerFormat},
  };
  for (const Case& test : cases) {
    site_.Publish({.version = "2", .catalogue = test.catalogue, .overrides = test.overrides});
    ExpectFailure(Sync(SyncMode::kForced), test.state, test.text);
  }
  const DatabaseUpdateCheck check = CheckDatabaseUpdate(UpdateChannel::kProduction, files_);
  EXPECT_TRUE(check.ok && check.requires_newer_plugin);
  EXPECT_FALSE(check.update_available);
}

TEST_F(FailedSyncTest, RunsOnceAtATimeAndStopsInTheMiddle) {
  std::future<DatabaseSyncResult> first = StartSlowSync();
  const DatabaseSyncResult second = Sync();
  EXPECT_TRUE(IsDatabaseDownloadRunning());
  const fs::path lock_file = files_.Folder() / "projectors.lock";
  EXPECT_NE(flock(FileDescriptor(lock_file, O_RDONLY).Number(), LOCK_EX | LOCK_NB), 0);

  stop_.request_stop();
  ExpectFailure(first.get(), kFailed, "The update was stopped.");
  ExpectFailure(second, kAlreadyRunning, "A database download is already running.");
  EXPECT_FALSE(IsDatabaseDownloadRunning());

  const FileDescriptor other_process(lock_file, O_RDONLY);
  ASSERT_EQ(flock(other_process.Number(), LOCK_EX | LOCK_NB), 0);
  ExpectFailure(Sync(), kAlreadyRunning, "A database download is already running.");
}

TEST_F(FailedSyncTest, SurvivesAConnectionThatIsCut) {
  std::future<DatabaseSyncResult> result = StartSlowSync();
  site_.server.Kill();
  ExpectFailure(result.get(), kNetworkFailure, "could not be reached");
}

TEST_F(FailedSyncTest, AKilledSyncDoesNotBlockAnotherAccount) {
  for (const fs::path& shared : {folder_.Path(), files_.Folder(), site_.server.Authority(),
                                 fs::path(std::getenv("KAVEL_CONFIG"))}) {
    fs::permissions(fs::is_directory(shared) ? shared : shared.parent_path(), fs::perms::all);
  }
  EXPECT_EQ(WTERMSIG(StatusOfChild([this] {
              steps_until_kill = 1;
              return Sync().ok;
            })),
            SIGKILL);
  EXPECT_EQ(Snapshot().size(), untouched_.size() + 1);

  // Only root can become another account. Any other must at least not block itself.
  constexpr uid_t kNobody = 65534;
  EXPECT_EQ(StatusOfChild([this] {
              return (geteuid() != 0 || setuid(kNobody) == 0) && Sync().database_changed;
            }),
            0);
  EXPECT_EQ(Brands(), "New");
}

TEST_F(FailedSyncTest, OpensAfterAKillAtAnyStepAndTheNextSyncRepairsTheRest) {
  const std::string delta =
      R"({"changes": [{"op": "update_brand", "row": {"id_brand": 1, "label": "New"}}]})";
  for (const bool by_delta : {false, true}) {
    std::string seen;
    for (int step = 1;; ++step) {
      SCOPED_TRACE(step);
      site_.Publish({.version = "2",
                     .catalogue = new_,
                     .delta = by_delta ? delta : "",
                     .delta_from = InstallOld()});
      const int status = StatusOfChild([&] {
        steps_until_kill = step;
        return Sync().database_changed;
      });
      if (!WIFSIGNALED(status)) {
        EXPECT_EQ(status, 0);
        break;
      }
      ASSERT_EQ(WTERMSIG(status), SIGKILL);
      if (!seen.ends_with(Brands())) seen += Brands();

      EXPECT_EQ(Sync().version, "2");
      EXPECT_EQ(Brands(), "New");
      EXPECT_TRUE(VerifyDatabaseFile(files_.manifest, files_.database));
      EXPECT_EQ(ReadWholeFile(files_.ReleasePath()),
                ReadWholeFile(site_.FeedFolder() / "projectors.manifest"));
      EXPECT_EQ(Snapshot().size(), untouched_.size());
    }
    EXPECT_EQ(seen, "OldNew");
  }
}

}  // namespace
}  // namespace kavel
