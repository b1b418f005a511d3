// The catalogue that the whole process shares. It is opened when somebody first asks for it and
// opened anew when its file has changed. Safe on any thread.
//
// One caller reads a changed file; all others get the old catalogue until the new one is there.
// A file that cannot be read leaves the old catalogue in use.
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
  // The one of this process.
  static DatabaseService& Instance();

  DatabaseService();
  DatabaseService(const DatabaseService&) = delete;
  DatabaseService& operator=(const DatabaseService&) = delete;

  // Where to look for the catalogue, the best place first. Lets go of the open one.
  void SetCandidatePaths(std::vector<std::filesystem::path> paths);
  std::vector<std::filesystem::path> CandidatePaths() const;

  // The catalogue of the first candidate that can be read; null when there is none. Hold it for as
  // long as its rows are used: the next call may give another one.
  std::shared_ptr<const ProjectorDatabase> Database();

  // The file of the open catalogue; empty when none is open.
  std::filesystem::path DatabasePath() const;

  // Why the last file that was tried could not be read; empty when the open one is the latest.
  std::string LastError() const;

  // After an update: the next caller opens the file anew, changed or not.
  void Reset();

  // True for the first caller that names this projector since the catalogue was last replaced: it
  // may load the models of its lenses ahead. False for an id that is not above 0.
  bool ClaimPrefetch(std::int32_t projector);

 private:
  // What the last look at the candidates came to. Replaced as a whole, never changed.
  struct Look {
    std::vector<std::filesystem::path> candidates;
    std::shared_ptr<const ProjectorDatabase> database;
    std::string error;
    // It holds until one of these files changes or this time comes; from the start, never.
    std::vector<std::pair<std::filesystem::path, FileStamp>> files;
    std::chrono::steady_clock::time_point until;

    bool Holds() const;
  };

  static std::shared_ptr<const Look> LookAgain(const Look& last);
  static void OpenFirstUsable(const Look& last, Look& look);

  std::shared_ptr<const Look> LastLook() const;

  mutable std::mutex mutex_;
  std::condition_variable done_;  // with `looking_`
  std::shared_ptr<const Look> look_;
  bool looking_ = false;
  std::unordered_set<std::int32_t> claimed_;
};

}  // namespace kavel
