// The process-wide catalogue. It is opened on first use and reloaded when its file changes.
// Thread-safe.
//
// One caller reloads a changed file while all others keep getting the old catalogue. If the file
// cannot be read, the old catalogue stays in use.
#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/base/file_stamp.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

class DatabaseService {
 public:
  // The process-wide instance.
  static DatabaseService& Instance();

  DatabaseService();
  DatabaseService(const DatabaseService&) = delete;
  DatabaseService& operator=(const DatabaseService&) = delete;

  // Sets the paths to search, in order of preference, and releases the open catalogue.
  void SetCandidatePaths(std::vector<std::filesystem::path> paths);
  std::vector<std::filesystem::path> CandidatePaths() const;

  // Returns the catalogue of the first readable candidate, or null. Hold the pointer while using
  // its rows: the next call may return a different catalogue.
  std::shared_ptr<const ProjectorDatabase> Database();

  // Returns the path of the open catalogue; empty if none is open.
  std::filesystem::path DatabasePath() const;

  // Returns why files could not be opened since the last call, each file and reason only once.
  std::vector<std::string> TakeFailures();

  // Makes the next caller reload the file even if it looks unchanged. Call it after an update.
  void Reset();

  // Returns true for the first call with this projector since the catalogue was last replaced; that
  // caller may preload its lens models. Returns false for an id of 0 or less.
  bool ClaimPrefetch(std::int32_t projector);

 private:
  // The result of the last check of the candidates. Immutable; replaced as a whole.
  struct Snapshot {
    std::vector<std::filesystem::path> candidates;
    std::shared_ptr<const ProjectorDatabase> database;
    std::vector<std::string> failures;
    // The result is valid until one of these files changes or it expires. It starts out expired.
    std::vector<std::pair<std::filesystem::path, FileStamp>> files;
    std::chrono::steady_clock::time_point expires;

    bool IsCurrent() const;
  };

  static std::shared_ptr<const Snapshot> Reload(const Snapshot& last);
  static void OpenFirstUsable(const Snapshot& last, Snapshot& next);

  std::shared_ptr<const Snapshot> CurrentSnapshot() const;

  mutable std::mutex mutex_;
  std::condition_variable done_;  // signalled when `loading_` is cleared
  std::shared_ptr<const Snapshot> snapshot_;
  bool loading_ = false;
  std::unordered_set<std::int32_t> claimed_;
  std::unordered_set<std::string> known_failures_;
  std::vector<std::string> new_failures_;
};

}  // namespace kavel
