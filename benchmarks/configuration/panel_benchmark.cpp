// What the open panel and the data sheet add to a scene change that leaves the selection alone,
// compared with a change of the selection, after which they reload.
#include <benchmark/benchmark.h>

#include "engine/base/build_folders.h"
#include "host/dialogs/custom_gui.h"
#include "host/dialogs/desktop.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/plugins/command_data.h"
#include "host/plugins/description.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/configuration/configuration.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// Times one round of host activity: set the active object, broadcast a change, refresh the
// windows. FollowChanges links the plugin into a session, adds two projectors and opens either the
// configuration panel or a SheetWindow before the timing starts. The idle run and its yardstick
// make the same calls, except that the yardstick first swaps the two projectors.
enum class Shown { kPanel, kSheet };

// The data sheet without the rest of the attribute manager, whose own refresh would outweigh it.
class SheetWindow final : public host::GeDialog {
 public:
  bool CreateLayout() override {
    host::BaseContainer settings;
    settings.SetData(host::DESC_DATA_TYPE, PROJECTOR_INFO_SHEET.type.id);
    sheet_ = AddCustomGui(1, host::BFH_SCALEFIT, host::FindCustomGui(settings)->Alloc(settings));
    return sheet_ != nullptr;
  }
  // Hands over the sheet's value on any core message, whatever its id. It needs an active object
  // and the control made by CreateLayout, so FollowChanges selects a projector before opening the
  // window.
  bool CoreMessage(std::int32_t, const host::BaseContainer&) override {
    const host::BaseObject& projector = *host::GetActiveDocument()->GetActiveObject();
    return sheet_->SetData({projector.Data().GetData(PROJECTOR_INFO_SHEET.id)});
  }

 private:
  host::iCustomGui* sheet_ = nullptr;
};

host::BaseObject* AddProjector(host::BaseDocument& document, const ProjectorRow& model) {
  host::BaseObject* projector = document.InsertObject(host::BaseObject::Alloc(kProjectorObject));
  host::BaseContainer& data = *projector->GetDataInstance();
  // A copy, not a reference: it must be taken before the new values are set, because the message
  // passes it on as the previous state.
  host::BaseContainer before = data;
  Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
  Set(data, PROJECTOR_BRAND, model.IdBrand);
  Set(data, PROJECTOR_MODEL, model.IdProjector);
  projector->Message(MSG_PROJECTOR_RECONFIGURED, &before);
  return projector;
}

void FollowChanges(benchmark::State& state, Shown shown, bool selection_changes) {
  host::Session session;
  session.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
  host::BaseDocument& document = *host::InsertDocument(host::BaseDocument::Alloc());
  host::SetActiveDocument(&document);
  const auto database = GetProjectorDatabase();
  host::BaseObject* selected = AddProjector(document, database->Projectors().front());
  host::BaseObject* other = AddProjector(document, database->Projectors().back());
  document.SetActiveObject(selected);

  SheetWindow sheet;
  if (shown == Shown::kPanel) {
    host::CallCommand(kProjectorConfigCommand);
  } else {
    sheet.Open({});
  }
  // Lets the host work through what opening the window set off, so that it does not fall into the
  // timed rounds.
  host::RunFor(1000);

  for (auto _ : state) {
    // The first projector is already active, so swapping before the selection makes even the first
    // round a real change.
    if (selection_changes) std::swap(selected, other);
    document.SetActiveObject(selected);
    host::BroadcastCoreMessage(host::EVMSG_CHANGE);
    host::RefreshWindows();
  }
  if (!selection_changes) state.counters["allowed"] = 0.25;
}
BENCHMARK_CAPTURE(FollowChanges, , Shown::kPanel, false)->Name("configuration/panel_idle");
BENCHMARK_CAPTURE(FollowChanges, , Shown::kPanel, true)->Name("configuration/panel_idle/yardstick");
BENCHMARK_CAPTURE(FollowChanges, , Shown::kSheet, false)->Name("configuration/sheet_idle");
BENCHMARK_CAPTURE(FollowChanges, , Shown::kSheet, true)->Name("configuration/sheet_idle/yardstick");

}  // namespace
}  // namespace kavel
