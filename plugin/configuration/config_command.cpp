// The hidden command that owns the one Projector Configuration panel.
#include <algorithm>
#include <memory>

#include "host/pictures/bitmap.h"
#include "host/plugins/command_data.h"
#include "host/plugins/object_data.h"
#include "plugin/base/icons.h"
#include "plugin/configuration/config_dialog.h"
#include "plugin/configuration/configuration.h"
#include "plugin/configuration/selected_projectors.h"

namespace kavel {
namespace {

// Opening the panel and restoring it from a layout both take their ids from here, so that they
// mean the same panel.
constexpr host::DialogOpening kOpening = {
    .plugin_id = kProjectorConfigCommand, .placement = {-2, -2}, .size = {380, 360}};

class ProjectorConfigCommand final : public host::CommandData {
 public:
  bool Execute(host::BaseDocument*, host::GeDialog*) override {
    return OpenProjectorConfigDialog(nullptr);
  }

  bool Message(std::int32_t type, void* data) override {
    // Other messages are refused before `data` is touched. The sender must pass an object or null,
    // as the cast can't check it.
    return type == MSG_CONFIGURE_PROJECTOR &&
           OpenProjectorConfigDialog(static_cast<host::BaseObject*>(data));
  }

  bool RestoreLayout(void* saved) override {
    if (dialog_.IsOpen()) return true;
    // Binding comes first and only loads the values, since a closed dialog skips its refresh.
    // InitValues then fills the gadgets.
    dialog_.FollowActiveProjector();
    return dialog_.RestoreLayout(kOpening.plugin_id, kOpening.sub_id, saved);
  }

 private:
  // Null stands for the selected projectors, of which the panel shows the first. Their buttons are
  // all pressed together.
  bool OpenProjectorConfigDialog(host::BaseObject* projector) {
    const std::vector<host::BaseObject*> selected = CollectSelectedProjectors();
    // With A and B selected, the first button opens the panel on A. The second finds it open, and
    // following keeps A because it is still selected. Binding directly is for a projector outside
    // the selection.
    if (projector != nullptr && std::ranges::count(selected, projector) == 0) {
      dialog_.Bind(projector);
    } else if (dialog_.IsOpen()) {
      dialog_.FollowActiveProjector();
    } else {
      dialog_.Bind(selected.empty() ? nullptr : selected.front());
    }
    return dialog_.Open(kOpening);
  }

  ProjectorConfigDialog dialog_;
};

}  // namespace

bool RegisterProjectorConfigCommand() {
  // The icon stays owned here and is freed on return, so registration gets a borrowed pointer.
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kConfigure);
  return host::RegisterCommandPlugin(
      {.id = kProjectorConfigCommand,
       .name = "Projector Configuration",
       .flags = host::PLUGINFLAG_HIDE,
       .icon = icon.get(),
       .help = "Open the floating Projector Configuration panel for the selected projector",
       .command = std::make_unique<ProjectorConfigCommand>()});
}

}  // namespace kavel
