// The Force Database Update command.
#include <memory>

#include "host/plugins/command_data.h"
#include "host/system/prompts.h"
#include "plugin/base/icons.h"
#include "plugin/update/notices.h"
#include "plugin/update/update.h"

namespace kavel {
namespace {

// Runs the sync on the thread that calls Execute, which therefore blocks until it ends, and then
// shows exactly one message box.
class ForceDatabaseUpdateCommand final : public host::CommandData {
 public:
  bool Execute(host::BaseDocument*, host::GeDialog*) override {
    std::string version;
    std::string error;
    bool requires_newer_plugin = false;
    if (RunForcedDatabaseSync(version, error, requires_newer_plugin)) {
      host::MessageDialog(DatabaseReadyText(version));
    } else if (requires_newer_plugin) {
      // The sync has failed here too, but the notice explains more than the error text, so this
      // case is tested before the general one.
      host::MessageDialog(kNewerPluginNotice);
    } else {
      host::MessageDialog("Kavel Engine could not update the projector database.\n\n" + error);
    }
    // True even after a failed sync, as the user has already been told.
    return true;
  }
};

}  // namespace

bool RegisterForceDatabaseUpdateCommand() {
  // Owned by this function: the registration gets a plain pointer that is valid only until the
  // return, and null if there is no icon.
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kDatabaseUpdate);
  return host::RegisterCommandPlugin(
      {.id = kForceDatabaseUpdateCommand,
       .name = "Force Database Update",
       .icon = icon.get(),
       .help = "Force download the latest projector database from the server, bypassing the "
               "version check.",
       .command = std::make_unique<ForceDatabaseUpdateCommand>()});
}

}  // namespace kavel
