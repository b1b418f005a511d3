// A reference to a node that never keeps it alive and dies with it. Any thread.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

namespace host {

class BaseDocument;
class BaseList2D;

// What is left of a node in the links that lead to it.
struct NodeIdentity {
  std::atomic<BaseList2D*> node;  // null once it is freed
  std::uint64_t guid;
};

class BaseLink {
 public:
  BaseLink() = default;
  explicit BaseLink(const BaseList2D* target) { SetLink(target); }
  // Leads nowhere but keeps the id: for files, which name their nodes before they are read.
  static BaseLink ToGuid(std::uint64_t guid);

  // Null unlinks.
  void SetLink(const BaseList2D* target);
  // The target while it lives, stands in `document` and is of `type` or derived from it (0: any).
  BaseList2D* GetLink(const BaseDocument* document, std::int32_t type = 0) const;

  // The target wherever it stands; for the host's own books.
  BaseList2D* Target() const { return target_ == nullptr ? nullptr : target_->node.load(); }
  // 0 for a link that never led anywhere.
  std::uint64_t TargetGuid() const { return target_ == nullptr ? 0 : target_->guid; }

  friend bool operator==(const BaseLink& a, const BaseLink& b) { return a.target_ == b.target_; }

 private:
  std::shared_ptr<const NodeIdentity> target_;
};

}  // namespace host
