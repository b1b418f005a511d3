#include "engine/catalogue/database_service.h"

#include <algorithm>
#include <exception>

#include "engine/base/deployment_file.h"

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
  return Clock::now() < expires && std::all_of(files.begin(), files.end(), [](const auto& file) {
           return StampOfFile(file.first) == file.second;
         });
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
    if (snapshot_ != last) continue;
    if (loading_) {
      if (last->database != nullptr) return last->database;
      done_.wait(lock);
      continue;
    }
    loading_ = true;
    lock.unlock();
    const std::shared_ptr<const Snapshot> next = Reload(*last);
    lock.lock();
    loading_ = false;
    done_.notify_all();
    if (snapshot_ != last) continue;  // paths changed or Reset was called meanwhile
    // The preloaded models belonged to the old catalogue.
    if (last->database != nullptr && last->database != next->database) claimed_.clear();
    snapshot_ = next;
    return next->database;
  }
}

std::shared_ptr<const DatabaseService::Snapshot> DatabaseService::Reload(const Snapshot& last) {
  auto next = std::make_shared<Snapshot>();
  next->candidates = last.candidates;
  try {
    OpenFirstUsable(last, *next);
  } catch (const std::exception& failure) {
    next->database = last.database;
    next->error = failure.what();
    next->expires = Clock::now() + kTryAgainAfter;
  }
  return next;
}

void DatabaseService::OpenFirstUsable(const Snapshot& last, Snapshot& next) {
  // The deployment file holds the key of an encrypted catalogue.
  next.files.emplace_back(DeploymentFilePath(), StampOfFile(DeploymentFilePath()));
  for (const std::filesystem::path& path : last.candidates) {
    const FileStamp stamp = StampOfFile(path);
    next.files.emplace_back(path, stamp);
    if (stamp == FileStamp()) continue;
    const std::shared_ptr<ProjectorDatabase> database = MakeSharedProjectorDatabase(path);
    if (database->Open()) {
      next.database = database;
      next.error.clear();
      next.files = {{path, stamp}};
      next.expires = Clock::time_point::max();
      return;
    }
    if (next.error.empty()) next.error = path.string() + ": " + database->Error();
    next.database = last.database;
    // Do not fall back to another file just because an update of the open one is damaged.
    if (last.database != nullptr && last.database->Path() == path) break;
  }
  next.expires = Clock::now() + kTryAgainAfter;
}

std::filesystem::path DatabaseService::DatabasePath() const {
  const std::shared_ptr<const ProjectorDatabase> database = CurrentSnapshot()->database;
  return database == nullptr ? std::filesystem::path() : database->Path();
}

std::string DatabaseService::LastError() const {
  return CurrentSnapshot()->error;
}

void DatabaseService::Reset() {
  const std::lock_guard lock(mutex_);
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
