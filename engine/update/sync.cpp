/*
 * Brings the catalogue in a database folder up to date with the server and reports failures in the
 * result. A sync takes the process-wide flag, then the installer's folder lock, fetches the
 * release, compares it with what is installed, prepares a candidate and commits it. A delta is
 * only a shortcut: when it fails, the full download takes over. The separate update check fetches
 * and compares in the same way, but takes neither flag nor lock and installs nothing.
 */
#include "engine/update/sync.h"

#include <atomic>
#include <exception>
#include <optional>
#include <tuple>

#include "engine/base/save_file.h"
#include "engine/catalogue/database_service.h"
#include "engine/update/candidate.h"
#include "engine/update/delta.h"
#include "engine/update/feed.h"
#include "engine/update/install.h"

namespace kavel {
namespace {

std::atomic<bool> download_running = false;

class RunningDownload {
 public:
  RunningDownload() {
    // The exchange tests and sets in one step. When this throws, the object was never constructed,
    // so no destructor clears the flag of the download that is running.
    if (download_running.exchange(true)) throw AlreadyRunningError();
  }
  ~RunningDownload() { download_running = false; }
  RunningDownload(const RunningDownload&) = delete;
  RunningDownload& operator=(const RunningDownload&) = delete;
};

void RequireLocation(const DatabaseFiles& files) {
  if (files.database.empty() || files.manifest.empty()) {
    throw UpdateError("The database location is not set.", UpdateState::kNoLocation);
  }
}

UpdateState StateOf(const std::exception& error) {
  const auto* known = dynamic_cast<const UpdateError*>(&error);
  return known != nullptr ? known->state : UpdateState::kFailed;
}

std::string InstalledVersion(const DatabaseFiles& files) {
  DatabaseManifest manifest;
  ReadProjectorsManifest(files.manifest, manifest);
  return manifest.version;
}

void PrepareFullDownload(Feed& feed, Installer& installer, const Release& release,
                         const std::stop_token& stop) {
  const std::filesystem::path& candidate = installer.NewCandidate();
  feed.FetchToFile(release.payload, candidate);
  CheckDownload(candidate, release, stop);
  installer.Prepare(release);
}

// Returns the number of changes, or nullopt when the delta failed for whatever reason.
std::optional<std::int32_t> PrepareDelta(Feed& feed, Installer& installer, const Release& release,
                                         const std::stop_token& stop) {
  try {
    // Fetched before the catalogue is copied, so a failed download costs no copy.
    const std::string delta = feed.FetchToMemory(release.delta->file);
    const std::filesystem::path& candidate = installer.CopyInstalledToCandidate();
    const std::int32_t changes = ApplyDelta(delta, candidate, stop);
    LoadOnTrial(candidate, stop);
    installer.Prepare(release);
    return changes;
  } catch (const std::exception&) {
    // A stop is the one failure that must not lead to a full download, so it is thrown again.
    ThrowIfStopped(stop);
    return std::nullopt;
  }
}

// A catalogue that was shipped, or whose installation was cut short, has no release beside it and
// could never take a delta. Failing to save it only costs a full download later.
void AdoptRelease(const Release& release, const InstalledCatalogue& installed,
                  const DatabaseFiles& files) {
  // Equal digests mean that the installed file is this release's payload, so the release text may
  // stand beside it.
  if (!installed.release && installed.manifest.sha256 == release.payload.hash) {
    std::ignore = SaveFile(files.ReleasePath(), release.text);
  }
}

// Returns the number of changes that were installed, or nullopt when there was no update.
std::optional<std::int32_t> Update(Feed& feed, const DatabaseSyncRequest& request) {
  // The lock is taken before the installed files are inspected and held until after the commit, so
  // no other installer can replace them in between. The destructor removes the private folder,
  // also when an exception ends the update.
  Installer installer(request.files, request.stop);
  const Release release = feed.FetchRelease();
  if (!release.IsReadable()) throw NewerFormatError();

  std::optional<std::int32_t> changes;
  // A forced sync skips the comparison and leaves the changes unset, which leads to the full
  // download even for the version already installed.
  if (request.mode != SyncMode::kForced) {
    const InstalledCatalogue installed = InspectInstalled(request.files, request.stop);
    if (!IsUpdate(release, installed)) {
      AdoptRelease(release, installed, request.files);
      return std::nullopt;
    }
    if (DeltaApplies(release, installed)) {
      changes = PrepareDelta(feed, installer, release, request.stop);
    }
  }
  // NewCandidate empties the private folder first, so nothing of a failed delta remains.
  if (!changes) PrepareFullDownload(feed, installer, release, request.stop);
  installer.Commit();
  return changes.value_or(0);
}

}  // namespace

DatabaseSyncResult RunDatabaseSync(const DatabaseSyncRequest& request) {
  // Only the startup mode honours the switch, and a missing catalogue is fetched even then.
  if (request.mode == SyncMode::kStartup && !request.update_check_enabled &&
      DatabaseFileExists(request.files)) {
    return {.ok = true,
            .skipped = true,
            .version = InstalledVersion(request.files),
            .message = "Update check skipped: switched off in the preferences."};
  }
  DatabaseSyncResult result;
  // Declared outside the try block so that the HTTP status can still be read after a failure.
  std::optional<Feed> feed;
  try {
    const RunningDownload running;
    RequireLocation(request.files);
    result.database_missing = !DatabaseFileExists(request.files);
    feed.emplace(ReadNetworkSettings(), request.channel, request.stop);
    if (const std::optional<std::int32_t> changes = Update(*feed, request)) {
      DatabaseService::Instance().Reset();
      result.database_changed = true;
      result.change_count = *changes;
    }
    result.ok = true;
  } catch (const std::exception& error) {
    result.state = StateOf(error);
    result.message = error.what();
  }
  result.already_running = result.state == UpdateState::kAlreadyRunning;
  result.requires_newer_plugin = result.state == UpdateState::kNewerFormat;
  if (feed) result.http_status = feed->HttpStatus();
  // Read after the commit, so a successful update reports the new version.
  result.version = InstalledVersion(request.files);
  if (result.ok) result.message = DatabaseReadyText(result.version);
  return result;
}

std::string DatabaseReadyText(const std::string& version) {
  return "Projector database ready (version " + (version.empty() ? "?" : version) + ").";
}

bool IsDatabaseDownloadRunning() {
  // Covers this process alone; a sync in another process shows only through the folder lock.
  return download_running;
}

DatabaseUpdateCheck CheckDatabaseUpdate(UpdateChannel channel, const DatabaseFiles& files) {
  DatabaseUpdateCheck check;
  std::optional<Feed> feed;
  try {
    RequireLocation(files);
    check.local_version = InstalledVersion(files);
    const Release release =
        feed.emplace(ReadNetworkSettings(), channel, std::stop_token()).FetchRelease();
    check.remote_version = release.manifest.version;
    if (release.IsReadable()) {
      check.update_available = IsUpdate(release, InspectInstalled(files, {}));
    } else {
      check.requires_newer_plugin = true;
      check.state = UpdateState::kNewerFormat;
    }
    // A release in a newer format still counts as a successful check, with the state telling why
    // it cannot be installed; a sync reports the same release as a failure.
    check.ok = true;
  } catch (const std::exception& error) {
    check.state = StateOf(error);
    check.error = error.what();
  }
  if (feed) check.http_status = feed->HttpStatus();
  return check;
}

}  // namespace kavel
