// Identifying projectors, and the table of those that have executed in a document. Any thread.
#pragma once

#include <cstdint>
#include <mutex>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "host/scene/object.h"

namespace kavel {

inline constexpr std::int32_t kProjectorObject = 1067157;
// A new projector has the name of its class.
inline constexpr std::string_view kProjectorClassName = "Custom Projector";
// The name of the camera in a projector's cache.
inline constexpr char kProjectorCameraName[] = "ProjectorCamera";

// A key that survives undo, saving and cloning the whole document; a copy of the node alone gets
// its own. 0 for null.
std::uint64_t HashObjectIdentity(const host::BaseList2D* node);

// The first object named kProjectorCameraName among `first`, its following siblings and their
// descendants, or null.
host::BaseObject* FindProjectorCamera(host::BaseObject* first);

// One per document. Projectors register from evaluation threads while views read it.
class ProjectorLinkTable {
 public:
  // Adds the projector, or re-points its existing entry. Ignores null.
  void Insert(const host::BaseObject* projector);

  // Entries are never removed, so this includes projectors that have since been deleted.
  std::size_t Count() const;
  // The registered objects that are still in `document`, in no particular order.
  std::vector<host::BaseObject*> LiveProjectors(const host::BaseDocument* document) const;

  // The registered projector whose cache holds `camera`, or null. A projector that is itself used
  // as the camera is its own owner.
  host::BaseObject* FindOwnerOfCamera(host::BaseObject* camera,
                                      const host::BaseDocument* document) const;

 private:
  mutable std::mutex mutex_;
  std::unordered_map<std::uint64_t, host::BaseLink> links_;  // by HashObjectIdentity
};

}  // namespace kavel
