// Brings the installed catalogue up to date from the update server. The operations block, report
// failures in their results and throw nothing. Thread-safe; only one sync runs at a time.
#pragma once

#include <cstdint>
#include <stop_token>
#include <string>

#include "engine/update/installed.h"
#include "engine/update/release.h"
#include "engine/update/update_error.h"

namespace kavel {

enum class SyncMode : std::int32_t {
  kStartup = 0,  // installs only an update, as a delta where one applies
  kForced = 2,   // downloads the server's catalogue in full, whatever its version
};

struct DatabaseSyncRequest {
  UpdateChannel channel = UpdateChannel::kProduction;
  DatabaseFiles files;
  SyncMode mode = SyncMode::kStartup;
  bool update_check_enabled = true;  // if not, kStartup only downloads a missing catalogue
  std::stop_token stop;
};

struct DatabaseSyncResult {
  bool ok = false;
  bool skipped = false;           // the check is switched off and the catalogue exists
  bool database_missing = false;  // before the sync
  bool database_changed = false;
  bool already_running = false;  // in this process or another one
  bool requires_newer_plugin = false;
  UpdateState state = UpdateState::kOk;
  std::int32_t http_status = 0;   // of the last request
  std::string version;            // installed afterwards
  std::int32_t change_count = 0;  // 0 for a full download
  std::string message;
};

// Resets the database service when the catalogue changed. A failure leaves the catalogue usable.
[[nodiscard]] DatabaseSyncResult RunDatabaseSync(const DatabaseSyncRequest& request);

// The message of a sync that succeeded.
std::string DatabaseReadyText(const std::string& version);

// Whether RunDatabaseSync is at work in this process.
bool IsDatabaseDownloadRunning();

struct DatabaseUpdateCheck {
  bool ok = false;  // the server's manifest was read, also if its format is too new
  bool update_available = false;
  bool requires_newer_plugin = false;
  UpdateState state = UpdateState::kOk;
  std::int32_t http_status = 0;
  std::string local_version;
  std::string remote_version;
  std::string error;
};

// Fetches only the server's manifest and writes no file.
[[nodiscard]] DatabaseUpdateCheck CheckDatabaseUpdate(UpdateChannel channel,
                                                      const DatabaseFiles& files);

}  // namespace kavel
