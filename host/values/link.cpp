/*
 * A link holds a share of the node's identity record, not the node's address, so following it
 * after the node is freed gives null.
 */
#include "host/values/link.h"

#include "host/scene/node_keeper.h"

namespace host {

BaseLink BaseLink::ToGuid(std::uint64_t guid) {
  BaseLink link;
  // Equality compares records, so two links made from the same GUID differ.
  link.target_ = std::make_shared<const NodeIdentity>(nullptr, guid);
  return link;
}

void BaseLink::SetLink(const BaseList2D* target) {
  target_ = target == nullptr ? nullptr : NodeKeeper::Identity(*target);
}

BaseList2D* BaseLink::GetLink(const BaseDocument* document, std::int32_t type) const {
  BaseList2D* target = Target();
  if (target == nullptr || document == nullptr || target->GetDocument() != document) return nullptr;
  return type == 0 || target->IsInstanceOf(type) ? target : nullptr;
}

}  // namespace host
