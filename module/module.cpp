// The module's identity and its handlers for host messages.
#include "host/plugins/module.h"

#include "calculations/harness.h"
#include "host/plugins/description.h"
#include "host/system/system.h"
#include "module/registrations.h"
#include "plugin/base/database_channel.h"
#include "plugin/base/database_locations.h"
#include "plugin/base/host_values.h"
#include "plugin/base/icons.h"
#include "plugin/base/root_path.h"
#include "plugin/base/threads.h"
#include "plugin/projector/projector.h"
#include "plugin/report/report.h"
#include "plugin/shaders/shaders.h"
#include "plugin/update/update.h"

namespace {

const host::ModuleIdentity identity("net.kavel.engine",
                                    {"net.maxon.c4d.cinema.framework",
                                     "net.maxon.command.framework", "net.maxon.core.framework",
                                     "net.maxon.crypt.framework", "net.maxon.geom.framework",
                                     "net.maxon.image.framework", "net.maxon.math.framework",
                                     "net.maxon.mesh_misc.framework", "net.maxon.misc.framework",
                                     "net.maxon.python.framework"});

// The host must know the configuration variable before the module starts.
[[maybe_unused]] const bool beta_database = kavel::UsesBetaDatabase();

}  // namespace

// The root path and the permission for threads are set before registration, so that whatever
// registration runs finds both in place. The result of registration decides whether the module
// starts.
bool PluginStart() {
  const host::String folder = host::GeGetPluginPath().string();
  host::ConsolePrint(host::FormatText("Plugin path: @", {folder}));
  kavel::SetPluginRootPath(kavel::ToStdString(folder));
  kavel::AllowModuleThreads();
  kavel::RegisterDatabaseLocations();
  return kavel::RegisterAll(kavel::Registrations());
}

// Empty because the cleanup is done when the host announces the end of its activity, in
// PluginMessage.
void PluginEnd() {}

// True means that the message was handled. The cases that only react to an event return false even
// after doing their work, as do unknown ids. `data` is read only for the command line.
bool PluginMessage(std::int32_t id, void* data) {
  switch (id) {
    case 0:  // an unnamed message that only expects an acknowledgement
      return true;
    case host::kMessageInitSystem:
      // Passes the result on, so the host learns if the resources could not be loaded.
      return host::GeResource::Init();
    case host::kMessageEndActivity:
      // Threads are ended first, before the resources that they could still be using are released.
      kavel::EndModuleThreads();
      kavel::ReleaseTextureRamDisk();
      kavel::ReleaseViewBitmaps();
      kavel::ReleaseAppIcons();
      return false;
    case host::kMessageCommandLine:
      // A message without data is skipped. Both scans get the same complete argument list.
      if (const auto* line = static_cast<const host::CommandLine*>(data)) {
        kavel::ScanReportTestArguments(line->argc, line->argv);
        kavel::ScanCalcParityArguments(line->argc, line->argv);
      }
      return false;
    case host::kMessageAllStarted:
      kavel::PushNetworkPreferences();  // first, since the harness's cases may use the network
      kavel::RunReportSelfTest();
      kavel::RunCalcParity();
      // Started last, after the calls for the self-test and the parity run have returned.
      kavel::StartUpdateCheck();
      return false;
    default:
      return false;
  }
}
