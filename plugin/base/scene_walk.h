// Walks over objects, parents before their children. Caches are not entered. Any thread that may
// read the scene.
#pragma once

#include <iterator>

#include "host/scene/document.h"

namespace kavel {

// An object, its following siblings and everything below them:
//
//   for (host::BaseObject& object : SceneWalk(document)) ...
//
// The loop's body must not remove the current object or an object above it.
class SceneWalk {
 public:
  // Empty for null.
  explicit SceneWalk(host::BaseObject* first) : first_(first) {}
  explicit SceneWalk(const host::BaseDocument& document) : first_(document.GetFirstObject()) {}

  class Iterator {
   public:
    explicit Iterator(host::BaseObject* first)
        : current_(first), parent_(first == nullptr ? nullptr : first->GetUp()) {}

    host::BaseObject& operator*() const { return *current_; }
    void operator++() { current_ = host::NextInWalk(current_, parent_); }
    bool operator==(std::default_sentinel_t) const { return current_ == nullptr; }

   private:
    host::BaseObject* current_;
    const host::BaseObject* parent_;
  };

  Iterator begin() const { return Iterator(first_); }
  std::default_sentinel_t end() const { return {}; }

 private:
  host::BaseObject* first_;
};

}  // namespace kavel
