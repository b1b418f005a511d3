/*
 * Serves one shared catalogue through immutable snapshots that are swapped under a mutex.
 * Database() returns the catalogue of a current snapshot; otherwise one thread reloads without
 * holding the lock and publishes the result. Meanwhile other callers get the old catalogue, or
 * wait if there is none. A snapshot's address tells whether it was replaced during a load, so a
 * state change has to install a new object rather than edit the old one.
 */
#include "engine/catalogue/database_service.h"

#include <algorithm>
#include <exception>

#include "engine/base/deployment_file.h"
#include "engine/catalogue/database_candidates.h"

namespace kavel {
namespace {

using Clock = std::chrono::steady_clock;

// A read failure may be transient, so it is retried even if the file is unchanged.
constexpr std::chrono::seconds kTryAgainAfter(10);

}  // namespace

DatabaseService& DatabaseService::Instance() {
  static DatabaseService service;
  return service;
}

DatabaseService::DatabaseService() : snapshot_(std::make_shared<Snapshot>()) {}

bool DatabaseService::Snapshot::IsCurrent() const {
  // The time is compared first, so an expired snapshot costs no file access.
  return Clock::now() < expires &&
         std::all_of(
             files.begin(), files.end(),
             [](const auto& file) { return StampOfFile(file.first) == file.second; });
}

void DatabaseService::SetCandidatePaths(std::vector<std::filesystem::path> paths) {
  const auto next = std::make_shared<Snapshot>();
  next->candidates = std::move(paths);
  std::shared_ptr<const Snapshot> last = next;  // frees the old catalogue outside the lock
  const std::lock_guard lock(mutex_);
  snapshot_.swap(last);
  claimed_.clear();
}

std::vector<std::filesystem::path> DatabaseService::CandidatePaths() const {
  return CurrentSnapshot()->candidates;
}

std::shared_ptr<const ProjectorDatabase> DatabaseService::Database() {
  while (true) {
    const std::shared_ptr<const Snapshot> last = CurrentSnapshot();
    if (last->IsCurrent()) return last->database;
    std::unique_lock lock(mutex_);
    // The snapshot was replaced between the check and the lock, so the new one is checked instead.
    // Holding `last` keeps its address from being reused, which makes the comparison reliable.
    if (snapshot_ != last) continue;
    if (loading_) {
      if (last->database != nullptr) return last->database;
      // Waking proves nothing about the outcome, so the loop starts over with the snapshot of that
      // moment.
      done_.wait(lock);
      continue;
    }
    loading_ = true;
    lock.unlock();
    // An exception escaping from here would leave `loading_` set and the waiting callers blocked,
    // which is why Reload turns failures into a snapshot.
    const std::shared_ptr<const Snapshot> next = Reload(*last);
    lock.lock();
    loading_ = false;
    done_.notify_all();
    if (snapshot_ != last) continue;  // paths changed or Reset was called meanwhile
    // The preloaded models belonged to the old catalogue.
    if (last->database != nullptr && last->database != next->database) claimed_.clear();
    snapshot_ = next;
    for (const std::string& failure : next->failures) {
      // Texts stay in `known_failures_` after TakeFailures, so a retry every ten seconds does not
      // report the same failure again.
      if (known_failures_.insert(failure).second) new_failures_.push_back(failure);
    }
    return next->database;
  }
}

std::shared_ptr<const DatabaseService::Snapshot> DatabaseService::Reload(const Snapshot& last) {
  auto next = std::make_shared<Snapshot>();
  next->candidates = last.candidates;
  try {
    OpenFirstUsable(last, *next);
  } catch (const std::exception& failure) {
    // The old catalogue is carried over and stays in use until a retry succeeds.
    next->database = last.database;
    next->failures = {failure.what()};
    next->expires = Clock::now() + kTryAgainAfter;
  }
  return next;
}

void DatabaseService::OpenFirstUsable(const Snapshot& last, Snapshot& next) {
  // The deployment file holds the key of an encrypted catalogue.
  next.files.emplace_back(DeploymentFilePath(), StampOfFile(DeploymentFilePath()));
  // Stamps are taken before any file is opened. A file that changes during the load then no longer
  // matches its stamp and is loaded again.
  for (const std::filesystem::path& path : last.candidates) {
    next.files.emplace_back(path, StampOfFile(path));
  }
  // Do not fall back to another file just because an update of the open one is damaged.
  const DatabaseResolution found = ResolveDatabaseCandidates(
      last.candidates, last.database == nullptr ? std::filesystem::path() : last.database->Path());
  next.failures = found.failures;
  if (found.database == nullptr) {
    // Without failures, no candidate exists as a regular file, and the old catalogue is released.
    // With failures it is kept.
    if (!found.failures.empty()) next.database = last.database;
    next.expires = Clock::now() + kTryAgainAfter;
    return;
  }
  next.database = found.database;
  // After a success only the opened file is watched. Changes to the other candidates or the
  // deployment file do not trigger a reload by themselves.
  std::erase_if(next.files, [&](const auto& file) { return file.first != found.path; });
  next.expires = Clock::time_point::max();
}

std::filesystem::path DatabaseService::DatabasePath() const {
  const std::shared_ptr<const ProjectorDatabase> database = CurrentSnapshot()->database;
  return database == nullptr ? std::filesystem::path() : database->Path();
}

std::vector<std::string> DatabaseService::TakeFailures() {
  const std::lock_guard lock(mutex_);
  return std::exchange(new_failures_, {});
}

void DatabaseService::Reset() {
  const std::lock_guard lock(mutex_);
  // The copy keeps the old catalogue available during the reload. Being a new object, it also
  // makes a load already in progress discard its result and start again.
  Snapshot next = *snapshot_;
  next.expires = {};
  snapshot_ = std::make_shared<const Snapshot>(std::move(next));
  claimed_.clear();
}

bool DatabaseService::ClaimPrefetch(std::int32_t projector) {
  if (projector <= 0) return false;
  const std::lock_guard lock(mutex_);
  return claimed_.insert(projector).second;
}

std::shared_ptr<const DatabaseService::Snapshot> DatabaseService::CurrentSnapshot() const {
  const std::lock_guard lock(mutex_);
  return snapshot_;
}

}  // namespace kavel
