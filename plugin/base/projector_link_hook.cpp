#include "plugin/base/projector_link_hook.h"

#include "host/scene/document.h"

namespace kavel {

ProjectorLinkTable* GetProjectorLinkTable(const host::BaseDocument* document) {
  const host::BaseSceneHook* hook = document ? document->FindSceneHook(kInteractionHook) : nullptr;
  if (hook == nullptr || hook->GetNodeData() == nullptr) return nullptr;
  return &static_cast<ProjectorLinkHook*>(hook->GetNodeData())->LinkTable();
}

void RememberObjectLink(const host::BaseObject& projector) {
  if (ProjectorLinkTable* table = GetProjectorLinkTable(projector.GetDocument())) {
    table->Insert(&projector);
  }
}

}  // namespace kavel
