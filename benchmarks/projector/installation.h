// The scene of the projector's benchmarks.
#pragma once

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/projector.h"

namespace kavel {

// A running host whose document holds that many catalogue projectors, all built. `place` gives
// the position of each from its index.
class Installation {
 public:
  // The module is linked before the document exists, and the document is active before objects go
  // in. A single EventAdd serves the whole batch, and the run that follows lets the builds happen
  // here instead of in a caller's timed loop.
  explicit Installation(int projectors, host::Vector (*place)(int) = InARow) {
    session_.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
    document_ = host::InsertDocument(host::BaseDocument::Alloc());
    host::SetActiveDocument(document_);
    for (int i = 0; i < projectors; ++i) Add(place(i));
    host::EventAdd();
    host::RunFor(1000);
  }

  host::BaseDocument& Document() { return *document_; }
  host::BaseObject& First() { return *document_->GetFirstObject(); }

  int Builds() const {
    int builds = 0;
    for (const host::BaseObject* projector : CollectSceneProjectors(document_)) {
      builds += projector->GetEvaluationLog().builds;
    }
    return builds;
  }

 private:
  // Neighbours are 100 units apart along x, so index 3 lands at (300, 0, 0).
  static host::Vector InARow(int index) { return {100.0 * index, 0, 0}; }

  void Add(const host::Vector& place) {
    host::BaseObject& projector =
        *document_->InsertObject(host::BaseObject::Alloc(kProjectorObject));
    projector.SetRelPos(place);
    host::BaseContainer& data = *projector.GetDataInstance();
    // This copy has to be taken before the edits below, because the reconfigure message carries
    // the old settings.
    host::BaseContainer before = data;
    Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
    // The loop does not stop at a match: of several labels ending in H20 the last one wins, and
    // with none the model setting stays as it was.
    for (const ProjectorRow& model : GetProjectorDatabase()->Projectors()) {
      if (model.Label.ends_with("H20")) Set(data, PROJECTOR_MODEL, model.IdProjector);
    }
    projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
  }

  host::Session session_;
  host::BaseDocument* document_ = nullptr;
};

}  // namespace kavel
