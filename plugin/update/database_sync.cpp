// The engine's sync for the module's own folder and channel, with its console lines.
#include "engine/update/feed.h"
#include "engine/update/network_settings.h"
#include "host/loop/events.h"
#include "host/scene/open_documents.h"
#include "host/system/system.h"
#include "plugin/base/database_channel.h"
#include "plugin/base/database_locations.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/preferences.h"
#include "plugin/base/root_path.h"
#include "plugin/projector/projector.h"
#include "plugin/update/update.h"

namespace kavel {
namespace {

using host::ConsolePrint;
using host::FormatText;

constexpr char kNoRootPath[] = "Plugin root path is not set.";

// Asked anew for each sync and query, so a changed choice takes effect with the next one.
UpdateChannel Channel() {
  return UsesBetaDatabase() ? UpdateChannel::kBeta : UpdateChannel::kProduction;
}

// Stays silent when the sync has nothing to announce: the catalogue exists and the check is off,
// or a download is already running. A missing catalogue is announced even with the check off.
void PrintPreamble(const DatabaseSyncRequest& request) {
  const bool exists = DatabaseFileExists(request.files);
  if ((exists && !request.update_check_enabled) || IsDatabaseDownloadRunning()) return;
  const std::string feed = DatabaseFeedUrl(request.channel);
  const char* channel = request.channel == UpdateChannel::kBeta ? "beta" : "prod";
  ConsolePrint(FormatText("[Projector] db sync -- plugin root: @", {GetPluginRootPath()}));
  ConsolePrint(FormatText("[Projector] db sync -- env: @ (@)", {channel, feed}));
  if (!exists) {
    ConsolePrint(FormatText("[Projector] first run: no database yet, downloading from @", {feed}));
  }
}

void PrintResult(const DatabaseSyncResult& result) {
  // These two come first so that neither is printed as a failure.
  if (result.skipped || result.already_running) return;
  if (result.ok) {
    ConsolePrint(FormatText("[Projector] database ready (@, @ change(s))",
                            {result.version, std::to_string(result.change_count)}));
  } else if (result.state == UpdateState::kNewerFormat) {
    // Told apart from the failures below, because the server did answer but its catalogue is in a
    // format too new for this plug-in.
    ConsolePrint("[Projector] db sync skipped: server schema requires a newer plugin");
  } else {
    ConsolePrint(FormatText("[Projector] db sync failed: @", {result.message}));
  }
}

// Projectors that are built already would keep the old catalogue's figures until their next edit.
void RebuildProjectorsSoon() {
  // Syncs may run on any thread, but documents belong to the main one. The list of open documents
  // is fetched when the job runs, so documents opened or closed in the meantime are handled
  // correctly.
  PostMainThreadJob([] {
    for (host::BaseDocument* document : host::OpenDocuments()) MarkAllGeneratorsDirty(document);
    // Sent once, after the generators of all documents are marked.
    host::EventAdd();
  });
}

}  // namespace

void PushNetworkPreferences() {
  const NetworkPreferences preferences = PrefsNetwork();
  SetNetworkUserSettings(preferences.proxy, preferences.certificate_bundle);
}

DatabaseFiles GetDatabaseDirectory() {
  return DatabaseFilePaths(DatabaseFolder());
}

// Checks the root path, runs the engine's sync and translates its result into an outcome. It
// blocks until the sync ends; only the rebuild of the projectors is left to a later job on the
// main thread.
DatabaseSyncOutcome SyncProjectorDatabase(SyncMode mode, bool update_check_enabled,
                                          const std::stop_token& stop) {
  // Must come before GetDatabaseDirectory, which needs the root path. The other fields keep their
  // defaults, so the caller sees a plain failure with a text.
  if (GetPluginRootPath().empty()) return {.error = kNoRootPath};
  const DatabaseSyncRequest request = {Channel(), GetDatabaseDirectory(), mode,
                                       update_check_enabled, stop};
  const bool reports = mode != SyncMode::kForced;
  // Has to run before the sync, since it looks at whether the catalogue file exists and the sync
  // may create it.
  if (reports) PrintPreamble(request);
  const DatabaseSyncResult result = RunDatabaseSync(request);
  if (reports) PrintResult(result);
  // Depends on the file having changed, not on the mode, so a forced sync refreshes the open
  // scenes too.
  if (result.database_changed) RebuildProjectorsSoon();
  // The message of a successful sync is dropped here, which keeps the rule that `error` is empty
  // on success.
  return {.ok = result.ok,
          .skipped = result.skipped,
          .database_missing = result.database_missing,
          .already_running = result.already_running,
          .requires_newer_plugin = result.requires_newer_plugin,
          .change_count = result.change_count,
          .version = result.version,
          .error = result.ok ? "" : result.message};
}

bool RunForcedDatabaseSync(std::string& version, std::string& error, bool& requires_newer_plugin) {
  // Passes the check as enabled, whatever the preferences say. The default stop token has no
  // source, so this sync cannot be stopped from here.
  const DatabaseSyncOutcome outcome = SyncProjectorDatabase(SyncMode::kForced, true);
  // Set on success as well as on failure, so the caller never reads a stale value.
  requires_newer_plugin = outcome.requires_newer_plugin;
  if (outcome.ok) {
    version = outcome.version;
  } else {
    error = outcome.error;
  }
  return outcome.ok;
}

DatabaseUpdateState QueryDatabaseUpdateState() {
  if (GetPluginRootPath().empty()) return {.error = kNoRootPath};
  const DatabaseUpdateCheck check = CheckDatabaseUpdate(Channel(), GetDatabaseDirectory());
  // `ok` tells whether the check itself worked; whether there is something to download is in
  // `update_available`.
  return {.ok = check.ok,
          .update_available = check.update_available,
          .requires_newer_plugin = check.requires_newer_plugin,
          .refused = check.state == UpdateState::kRefused,
          .local_version = check.local_version,
          .remote_version = check.remote_version,
          .error = check.error};
}

}  // namespace kavel
