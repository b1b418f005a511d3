// Keeps the catalogue next to the module up to date: the check at start-up and the Force Database
// Update command. Syncs and queries block and may run on any thread; the rest is main thread.
#pragma once

#include <cstdint>
#include <stop_token>
#include <string>

#include "engine/update/sync.h"

namespace kavel {

inline constexpr std::int32_t kForceDatabaseUpdateCommand = 1069365;

[[nodiscard]] bool RegisterForceDatabaseUpdateCommand();

// Hands the proxy and the company certificate of the preferences to the network layer.
void PushNetworkPreferences();

// Runs RunStartupUpdateCheck on a module thread, switched as the preferences say.
void StartUpdateCheck();

// Syncs, and posts a message box if the first download failed or, once per process, if the server's
// catalogue needs a newer plug-in. Shows nothing after a stop and throws nothing. Any thread.
void RunStartupUpdateCheck(bool update_check_enabled, const std::stop_token& stop = {});

// The root path must be set.
DatabaseFiles GetDatabaseDirectory();

struct DatabaseSyncOutcome {
  bool ok = false;
  bool skipped = false;           // the check is switched off and the catalogue exists
  bool database_missing = false;  // before the sync
  bool already_running = false;
  bool requires_newer_plugin = false;
  std::int32_t change_count = 0;
  std::string version;
  std::string error;  // empty on success
};

// A start-up sync reports on the console; a forced one is silent.
[[nodiscard]] DatabaseSyncOutcome SyncProjectorDatabase(SyncMode mode, bool update_check_enabled,
                                                        const std::stop_token& stop = {});

// Sets `version` on success and `error` on failure; the other one is left unchanged.
[[nodiscard]] bool RunForcedDatabaseSync(std::string& version, std::string& error,
                                         bool& requires_newer_plugin);

struct DatabaseUpdateState {
  bool ok = false;
  bool update_available = false;
  bool requires_newer_plugin = false;
  bool refused = false;  // HTTP 401 or 403
  std::string local_version;
  std::string remote_version;
  std::string error;
};

// Asks the server whether there is an update, without downloading it.
DatabaseUpdateState QueryDatabaseUpdateState();

}  // namespace kavel
