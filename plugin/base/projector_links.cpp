/*
 * Remembers projectors under a hash of their marker and finds them again through links that are
 * resolved against a document. Insert and the readers share one map under a mutex. LiveProjectors
 * copies the resolved pointers out, so FindOwnerOfCamera searches the caches without holding the
 * lock.
 */
#include "plugin/base/projector_links.h"

namespace kavel {

std::uint64_t HashObjectIdentity(const host::BaseList2D* node) {
  if (node == nullptr) return 0;
  std::uint64_t hash = 0xcbf29ce484222325;  // FNV-1a
  for (const std::uint8_t byte : node->GetMarker()) hash = (hash ^ byte) * 0x100000001b3;
  return hash;
}

host::BaseObject* FindProjectorCamera(host::BaseObject* first) {
  for (host::BaseObject* object = first; object != nullptr; object = object->GetNext()) {
    if (object->GetName().Utf8() == std::string_view(kProjectorCameraName)) return object;
    // Depth first: a match below this object wins over one among its later siblings.
    if (host::BaseObject* below = FindProjectorCamera(object->GetDown())) return below;
  }
  return nullptr;
}

void ProjectorLinkTable::Insert(const host::BaseObject* projector) {
  if (projector == nullptr) return;
  const std::uint64_t identity = HashObjectIdentity(projector);
  std::lock_guard lock(mutex_);
  // The first call for an identity creates the entry; later ones only re-point its link, so
  // repeated executions do not grow the table.
  links_[identity].SetLink(projector);
}

std::size_t ProjectorLinkTable::Count() const {
  std::lock_guard lock(mutex_);
  return links_.size();
}

std::vector<host::BaseObject*> ProjectorLinkTable::LiveProjectors(
    const host::BaseDocument* document) const {
  std::vector<host::BaseObject*> live;
  std::lock_guard lock(mutex_);
  for (const auto& [identity, link] : links_) {
    if (host::BaseList2D* node = link.GetLink(document, host::Obase)) {
      live.push_back(static_cast<host::BaseObject*>(node));
    }
  }
  return live;
}

host::BaseObject* ProjectorLinkTable::FindOwnerOfCamera(host::BaseObject* camera,
                                                        const host::BaseDocument* document) const {
  if (camera == nullptr || camera->GetType() == kProjectorObject) return camera;
  for (host::BaseObject* projector : LiveProjectors(document)) {
    // The link was resolved as any kind of object, so the type still has to be checked here.
    if (projector->GetType() != kProjectorObject) continue;
    if (FindProjectorCamera(projector->GetCache()) == camera) return projector;
  }
  return nullptr;
}

}  // namespace kavel
