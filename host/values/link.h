// A reference to a node that never keeps it alive and dies with it. Any thread.
#pragma once

#include <cstdint>
#include <memory>

namespace host {

class BaseDocument;
class BaseList2D;
struct NodeIdentity;

class BaseLink {
 public:
  BaseLink() = default;
  explicit BaseLink(const BaseList2D* target) { SetLink(target); }

  // Null unlinks.
  void SetLink(const BaseList2D* target);
  // The target while it lives, stands in `document` and is of `type` or derived from it (0: any).
  BaseList2D* GetLink(const BaseDocument* document, std::int32_t type = 0) const;

  // The target wherever it stands; for the host's own books.
  BaseList2D* Target() const;
  std::uint64_t TargetGuid() const;

  friend bool operator==(const BaseLink& a, const BaseLink& b) { return a.target_ == b.target_; }

 private:
  friend class LinkRemap;
  std::shared_ptr<const NodeIdentity> target_;
};

}  // namespace host
