/*
 * Tells documents apart by address and by a link to one of their scene hooks, which a new document
 * at a reused address does not share.
 */
#include "plugin/report/document_link.h"

#include "host/scene/scene_hook.h"
#include "plugin/base/projector_link_hook.h"

namespace kavel {
namespace {

host::BaseLink HookOf(const host::BaseDocument& document) {
  return host::BaseLink(document.FindSceneHook(kInteractionHook));
}

}  // namespace

DocumentLink::DocumentLink(host::BaseDocument* document) : document_(document) {
  if (document != nullptr) hook_ = HookOf(*document);
}

host::BaseDocument* DocumentLink::Get() const {
  // The open check comes first, because HookOf dereferences the pointer.
  const bool is_open = host::IsOpenDocument(document_) && HookOf(*document_) == hook_;
  return is_open ? document_ : nullptr;
}

}  // namespace kavel
