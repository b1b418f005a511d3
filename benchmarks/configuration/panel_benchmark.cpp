// What the open panel and the data sheet add to a scene change that leaves the selection alone,
// compared with a change of the selection, after which they reload.
#include <benchmark/benchmark.h>

#include "engine/base/build_folders.h"
#include "host/attributes/attribute_manager.h"
#include "host/dialogs/desktop.h"
#include "host/driver/session.h"
#include "host/driver/window_driver.h"
#include "host/loop/events.h"
#include "host/plugins/command_data.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/configuration/configuration.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

enum class Shown { kPanel, kSheet };

host::BaseObject* AddProjector(host::BaseDocument& document, const ProjectorRow& model) {
  host::BaseObject* projector = document.InsertObject(host::BaseObject::Alloc(kProjectorObject));
  host::BaseContainer& data = *projector->GetDataInstance();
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

  host::AttributeManager manager;
  if (shown == Shown::kPanel) {
    host::CallCommand(kProjectorConfigCommand);
  } else {
    manager.ShowSelection();
    host::WindowDriver(manager).Reveal(PROJECTOR_INFO_SHEET.id);
  }
  host::RunFor(1000);

  for (auto _ : state) {
    if (selection_changes) std::swap(selected, other);
    document.SetActiveObject(selected);
    host::BroadcastCoreMessage(host::EVMSG_CHANGE);
    host::RefreshWindows();
  }
  if (!selection_changes) state.counters["allowed"] = shown == Shown::kPanel ? 0.05 : 0.5;
}
BENCHMARK_CAPTURE(FollowChanges, , Shown::kPanel, false)->Name("configuration/panel_idle");
BENCHMARK_CAPTURE(FollowChanges, , Shown::kPanel, true)->Name("configuration/panel_idle/yardstick");
BENCHMARK_CAPTURE(FollowChanges, , Shown::kSheet, false)->Name("configuration/sheet_idle");
BENCHMARK_CAPTURE(FollowChanges, , Shown::kSheet, true)->Name("configuration/sheet_idle/yardstick");

}  // namespace
}  // namespace kavel
