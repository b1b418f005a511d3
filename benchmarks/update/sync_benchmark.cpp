// A forced sync of a large catalogue, beside the steps that no sync can do without.
#include <benchmark/benchmark.h>

#include <string>

#include "engine/base/sha256.h"
#include "engine/catalogue/projector_database.h"
#include "engine/update/sync.h"
#include "tests/support/servers/update_site.h"

namespace kavel {
namespace {

constexpr int kRepetitions = 5;

// 64 textures of 1 MiB each.
constexpr char kTextures[] =
    "WITH RECURSIVE Ids(Id) AS (SELECT 1 UNION SELECT Id + 1 FROM Ids WHERE Id < 64) "
    "INSERT INTO Texture (FileData) SELECT randomblob(1048576) FROM Ids";

// The order of the members matters: publishing the catalogue in the initializer of the hash needs
// a constructed site. The textures are random bytes, so compression cannot shrink the 64 MiB that
// are transferred.
struct LargeFeed {
  UpdateSite site;
  std::string hash = site.Publish({"1", CatalogueWithBrand("Large", kTextures)});
};

const LargeFeed& TheFeed() {
  static const LargeFeed feed;
  return feed;
}

void ForcedSync(benchmark::State& state) {
  // Called for its side effect: the catalogue has to be published before the timing starts.
  TheFeed();
  const ScratchFolder folder;
  for (auto _ : state) {
    const DatabaseSyncResult result =
        RunDatabaseSync({.files = DatabaseFilePaths(folder.Path()), .mode = SyncMode::kForced});
    if (!result.ok) state.SkipWithError(result.message.c_str());
  }
  state.counters["allowed"] = 2;
}
BENCHMARK(ForcedSync)->Name("update/forced_sync")->Iterations(1)->Repetitions(kRepetitions);

// Performs the steps one by one that a sync has to include: download the file, hash it and open it
// as a database.
void TransferHashAndOpen(benchmark::State& state) {
  const LargeFeed& feed = TheFeed();
  const WebServer& server = feed.site.server;
  const std::string url = server.Url() + "/api/downloads/db/prod/" + feed.hash + ".bin";
  const ScratchFolder folder;
  const std::filesystem::path file = folder.Path() / "projectors.db";
  for (auto _ : state) {
    // The -q option keeps a user's curl configuration out of the measurement, and -f turns an HTTP
    // error into a failure instead of a saved error page.
    ChildProcess({"curl", "-q", "-sSf", "--cacert", server.Authority(), "-o", file, url},
                 folder.Path())
        .WaitForExit();
    // The exit code of curl is not looked at; a failed download shows up here, as a file whose
    // hash differs from the published one.
    if (Sha256FileHex(file) != feed.hash || !ProjectorDatabase(file).Open()) {
      state.SkipWithError("the download is damaged");
    }
  }
}
BENCHMARK(TransferHashAndOpen)
    ->Name("update/forced_sync/yardstick")
    ->Iterations(1)
    ->Repetitions(kRepetitions);

}  // namespace
}  // namespace kavel
