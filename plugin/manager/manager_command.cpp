// The Projector Manager command, which owns the window.
#include <memory>

#include "host/plugins/command_data.h"
#include "plugin/base/icons.h"
#include "plugin/manager/manager.h"
#include "plugin/manager/manager_dialog.h"

namespace kavel {
namespace {

// The dialog is a member, so its object outlives each opening of the window: a later Execute or
// RestoreLayout works on the same one.
class ProjectorManagerCommand final : public host::CommandData {
 public:
  bool Execute(host::BaseDocument*, host::GeDialog*) override {
    return dialog_.Open({.plugin_id = kProjectorManagerCommand, .size = {500, 560}});
  }
  // The ID has to stay the one that Execute opens with and the registration uses, so that a window
  // saved in a layout comes back to this command.
  bool RestoreLayout(void* saved) override {
    return dialog_.RestoreLayout(kProjectorManagerCommand, 0, saved);
  }

 private:
  ProjectorManagerDialog dialog_;
};

}  // namespace

bool RegisterProjectorManagerCommand() {
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kManager);
  // The icon is lent: the local pointer still owns it and frees it on return, so it must live
  // through this call. The command object is handed over for good.
  return host::RegisterCommandPlugin(
      {.id = kProjectorManagerCommand,
       .name = "Projector Manager",
       .icon = icon.get(),
       .help = "Every projector in the scene on one list: what each one sees, whether it is "
               "active, whether its lamp is on, whether it projects its slide or a flat colour -- "
               "plus lock, solo and groups.",
       .command = std::make_unique<ProjectorManagerCommand>()});
}

}  // namespace kavel
