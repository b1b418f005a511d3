// An update site, and a database folder to sync from it.
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <string>

#include "engine/update/sync.h"
#include "tests/support/servers/update_site.h"

namespace kavel {

class SyncTest : public testing::Test {
 protected:
  DatabaseSyncResult Sync(SyncMode mode = SyncMode::kStartup, std::stop_token stop = {}) const {
    return RunDatabaseSync({.files = files_, .mode = mode, .stop = stop});
  }

  // Publishes and installs a catalogue with the brand "Old" as version 1.9. Returns its hash.
  std::string InstallOld() {
    const std::string hash = site_.Publish({"1.9", old_});
    const DatabaseSyncResult result = Sync(SyncMode::kForced);
    EXPECT_TRUE(result.ok) << result.message;
    site_.server.TakeLog();
    return hash;
  }

  std::string Brands() const { return BrandsIn(files_.database); }

  // The digest of everything in the database folder, by name.
  std::map<std::string, std::string> Snapshot() const {
    std::map<std::string, std::string> digests;
    for (const auto& entry : std::filesystem::directory_iterator(files_.Folder())) {
      digests[entry.path().filename()] =
          entry.is_directory() ? "folder" : Sha256Of(ReadWholeFile(entry.path()));
    }
    return digests;
  }

  UpdateSite site_;
  const ScratchFolder folder_;
  const DatabaseFiles files_ = DatabaseFilePaths(folder_.Path() / "data/db");
  const std::string old_ = CatalogueWithBrand("Old");
  const std::string new_ = CatalogueWithBrand("New");
};

inline bool Contains(const std::string& text, const std::string& part) {
  return text.find(part) != std::string::npos;
}

}  // namespace kavel
