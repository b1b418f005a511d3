// The objects that a picture can be mapped onto, and a cache of their bounding boxes. Main thread.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/beam/frustum.h"
#include "host/scene/document.h"

namespace kavel {

// Masks for GetDirty and GetHDirty.
inline constexpr std::int32_t kAnyOwnChange =
    host::DIRTYFLAGS_MATRIX | host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_CACHE;
inline constexpr std::int32_t kAnyChangeBelow =
    host::HDIRTYFLAGS_OBJECT | host::HDIRTYFLAGS_OBJECT_MATRIX | host::HDIRTYFLAGS_OBJECT_HIERARCHY;

// Changes whenever the object's box may have, and differs for a new object at the same address.
std::uint64_t ObjectStateHash(const host::BaseObject& object);

// The box around what the object shows, in the engine's frame. It keeps its orientation if there is
// only one shape, and is aligned with the world's axes around several. Without any shape, all
// corners lie at the object's position.
BoxCorners ObjectCorners(const host::BaseObject& object);

struct ReceiverBounds {
  host::BaseLink object;
  std::uint64_t state_hash = 0;
  std::uint64_t last_seen = 0;  // the number of the update
  BoxCorners corners;
};

// Receivers are the polygon objects and the generators other than splines. Projectors, what hangs
// below them and the inputs of generators are not.
class ReceiverCache {
 public:
  using Bounds = std::unordered_map<host::BaseObject*, ReceiverBounds>;

  struct Changes {
    std::vector<host::BaseObject*> changed;  // or new
    std::vector<host::BaseObject*> gone;     // addresses only: these objects may be freed
    std::vector<host::BaseObject*> demoted;  // gone, but still in the document
  };
  // Walks the document and measures only the receivers that changed.
  Changes Update(const host::BaseDocument& document);

  const Bounds& All() const { return bounds_; }

  // Takes the object's present state as measured, after a change that left its shape alone.
  void Rehash(host::BaseObject& object);

 private:
  void Drop(const host::BaseDocument& document, Changes& changes);

  Bounds bounds_;
  std::uint64_t updates_ = 0;
};

}  // namespace kavel
