// The update check that runs in the background after the host has started.
#include <atomic>
#include <exception>
#include <utility>

#include "engine/update/network_settings.h"
#include "host/loop/events.h"
#include "host/system/prompts.h"
#include "host/system/system.h"
#include "plugin/base/preferences.h"
#include "plugin/base/root_path.h"
#include "plugin/base/threads.h"
#include "plugin/update/notices.h"
#include "plugin/update/update.h"

namespace kavel {
namespace {

std::atomic<bool> newer_plugin_notice_shown = false;

// The box is dropped when the job cannot be posted: this thread never waits for the main one.
void PostMessageBox(std::string text) {
  if (!host::MainQueueTakesJobs()) return;
  host::PostMainJob([text = std::move(text)] { host::MessageDialog(text); });
}

// Working from the shipped catalogue alone is normal and not worth a failure at every start.
bool WorksWithoutServer() {
  return !GetPluginRootPath().empty() && DatabaseFileExists(GetDatabaseDirectory()) &&
         ServerBaseUrl().empty();
}

void CheckAndReport(bool enabled, const std::stop_token& stop) {
  if (enabled && WorksWithoutServer()) {
    host::ConsolePrint("[Projector] update check skipped: " +
                       ReadNetworkSettings().WhyMissing("no update server is configured"));
    return;
  }
  const DatabaseSyncOutcome outcome = SyncProjectorDatabase(SyncMode::kStartup, enabled, stop);
  if (outcome.skipped) {
    host::ConsolePrint("[Projector] update check skipped: switched off in the preferences");
    return;
  }
  if (stop.stop_requested() || outcome.already_running) return;
  if (outcome.requires_newer_plugin) {
    if (!newer_plugin_notice_shown.exchange(true)) PostMessageBox(kNewerPluginNotice);
  } else if (!outcome.ok && outcome.database_missing) {
    PostMessageBox("Kavel Engine could not download the projector database.\n\n" + outcome.error +
                   "\n\nCheck your connection, then use Extensions > Force Database Update.");
  }
}

}  // namespace

void RunStartupUpdateCheck(bool update_check_enabled, const std::stop_token& stop) {
  try {
    CheckAndReport(update_check_enabled, stop);
  } catch (const std::exception& error) {
    host::ConsolePrint(host::FormatText("[Projector] db sync failed: @", {error.what()}));
  }
}

void StartUpdateCheck() {
  StartModuleThread([enabled = PrefsCheckForUpdates()](std::stop_token stop) {
    RunStartupUpdateCheck(enabled, stop);
  });
}

}  // namespace kavel
