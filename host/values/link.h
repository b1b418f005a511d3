// A weak reference to a node, which becomes null when the node is freed. Any thread.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

namespace host {

class BaseDocument;
class BaseList2D;

// Shared between a node and the links to it; may outlive the node.
struct NodeIdentity {
  std::atomic<BaseList2D*> node;  // null once the node is freed
  std::uint64_t guid;
};

class BaseLink {
 public:
  BaseLink() = default;
  explicit BaseLink(const BaseList2D* target) { SetLink(target); }
  // An unresolved link that holds only the GUID, for files, which refer to nodes not yet read.
  static BaseLink ToGuid(std::uint64_t guid);

  // Null unlinks.
  void SetLink(const BaseList2D* target);
  // Returns the target if it is alive, is in `document` and is of `type` or derived from it (0: any
  // type). Otherwise returns null.
  BaseList2D* GetLink(const BaseDocument* document, std::int32_t type = 0) const;

  // Returns the target regardless of its document. For the host's internal use.
  BaseList2D* Target() const { return target_ == nullptr ? nullptr : target_->node.load(); }
  // Returns 0 if the link never had a target.
  std::uint64_t TargetGuid() const { return target_ == nullptr ? 0 : target_->guid; }

  friend bool operator==(const BaseLink& a, const BaseLink& b) { return a.target_ == b.target_; }

 private:
  std::shared_ptr<const NodeIdentity> target_;
};

}  // namespace host
