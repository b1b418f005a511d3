/*
 * Finds the interaction hook of a document and hands out the link table and the rays that it
 * holds. Both getters return null without a document, a hook or its node data, so callers must
 * test the result.
 */
#include "plugin/base/projector_link_hook.h"

#include "host/scene/document.h"

namespace kavel {
namespace {

ProjectorLinkHook* HookOf(const host::BaseDocument* document) {
  const host::BaseSceneHook* hook = document ? document->FindSceneHook(kInteractionHook) : nullptr;
  // The cast is unchecked: it relies on kInteractionHook being registered with a ProjectorLinkHook
  // as its node data.
  return hook == nullptr ? nullptr : static_cast<ProjectorLinkHook*>(hook->GetNodeData());
}

}  // namespace

ProjectorLinkTable* GetProjectorLinkTable(const host::BaseDocument* document) {
  ProjectorLinkHook* hook = HookOf(document);
  return hook == nullptr ? nullptr : &hook->LinkTable();
}

SceneRays* GetSceneRays(const host::BaseDocument* document) {
  ProjectorLinkHook* hook = HookOf(document);
  return hook == nullptr ? nullptr : &hook->Rays();
}

void RememberObjectLink(const host::BaseObject& projector) {
  // A projector that is in no document has no table, so nothing is remembered.
  if (ProjectorLinkTable* table = GetProjectorLinkTable(projector.GetDocument())) {
    table->Insert(&projector);
  }
}

}  // namespace kavel
