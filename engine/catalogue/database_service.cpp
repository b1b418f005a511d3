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

DatabaseService::DatabaseService() : look_(std::make_shared<Look>()) {}

bool DatabaseService::Look::Holds() const {
  return Clock::now() < until && std::all_of(files.begin(), files.end(), [](const auto& file) {
           return StampOfFile(file.first) == file.second;
         });
}

void DatabaseService::SetCandidatePaths(std::vector<std::filesystem::path> paths) {
  const auto look = std::make_shared<Look>();
  look->candidates = std::move(paths);
  std::shared_ptr<const Look> last = look;  // frees the old catalogue outside the lock
  const std::lock_guard lock(mutex_);
  look_.swap(last);
  claimed_.clear();
}

std::vector<std::filesystem::path> DatabaseService::CandidatePaths() const {
  return LastLook()->candidates;
}

std::shared_ptr<const ProjectorDatabase> DatabaseService::Database() {
  while (true) {
    const std::shared_ptr<const Look> last = LastLook();
    if (last->Holds()) return last->database;
    std::unique_lock lock(mutex_);
    if (look_ != last) continue;
    if (looking_) {
      if (last->database != nullptr) return last->database;
      done_.wait(lock);
      continue;
    }
    looking_ = true;
    lock.unlock();
    const std::shared_ptr<const Look> look = LookAgain(*last);
    lock.lock();
    looking_ = false;
    done_.notify_all();
    if (look_ != last) continue;  // paths changed or Reset was called meanwhile
    // The preloaded models belonged to the old catalogue.
    if (last->database != nullptr && last->database != look->database) claimed_.clear();
    look_ = look;
    return look->database;
  }
}

std::shared_ptr<const DatabaseService::Look> DatabaseService::LookAgain(const Look& last) {
  auto look = std::make_shared<Look>();
  look->candidates = last.candidates;
  try {
    OpenFirstUsable(last, *look);
  } catch (const std::exception& failure) {
    look->database = last.database;
    look->error = failure.what();
    look->until = Clock::now() + kTryAgainAfter;
  }
  return look;
}

void DatabaseService::OpenFirstUsable(const Look& last, Look& look) {
  // The deployment file holds the key of an encrypted catalogue.
  look.files.emplace_back(DeploymentFilePath(), StampOfFile(DeploymentFilePath()));
  for (const std::filesystem::path& path : last.candidates) {
    const FileStamp stamp = StampOfFile(path);
    look.files.emplace_back(path, stamp);
    if (stamp == FileStamp()) continue;
    const std::shared_ptr<ProjectorDatabase> database = MakeSharedProjectorDatabase(path);
    if (database->Open()) {
      look.database = database;
      look.error.clear();
      look.files = {{path, stamp}};
      look.until = Clock::time_point::max();
      return;
    }
    if (look.error.empty()) look.error = path.string() + ": " + database->Error();
    look.database = last.database;
    // Do not fall back to another file just because an update of the open one is damaged.
    if (last.database != nullptr && last.database->Path() == path) break;
  }
  look.until = Clock::now() + kTryAgainAfter;
}

std::filesystem::path DatabaseService::DatabasePath() const {
  const std::shared_ptr<const Look> look = LastLook();
  return look->database == nullptr ? std::filesystem::path() : look->database->Path();
}

std::string DatabaseService::LastError() const {
  return LastLook()->error;
}

void DatabaseService::Reset() {
  const std::lock_guard lock(mutex_);
  Look look = *look_;
  look.until = {};
  look_ = std::make_shared<const Look>(std::move(look));
  claimed_.clear();
}

bool DatabaseService::ClaimPrefetch(std::int32_t projector) {
  if (projector <= 0) return false;
  const std::lock_guard lock(mutex_);
  return claimed_.insert(projector).second;
}

std::shared_ptr<const DatabaseService::Look> DatabaseService::LastLook() const {
  const std::lock_guard lock(mutex_);
  return look_;
}

}  // namespace kavel
