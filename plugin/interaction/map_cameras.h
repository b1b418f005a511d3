// The host maps a picture only through a camera of the document, and a projector's own cameras live
// in its cache. So every projector gets hidden children, the map cameras, which follow those. No
// change here is recorded for undo. Main thread.
#pragma once

#include <span>
#include <vector>

#include "plugin/projector/projector.h"

namespace kavel {

// The mark of the cameras and tags that camera mapping makes and may delete. It also hides them.
void MarkAsMapping(host::BaseList2D& node);
bool HasMappingMark(const host::BaseList2D& node);

struct MapCameras {
  std::vector<host::BaseObject*> cameras;  // in the wanted order, less those that cannot be made
  bool changed = false;
};

// Leaves the projector with one map camera for each wanted camera, in the same place and with the
// same lens. Only direct children count.
MapCameras SyncMapCameras(host::BaseObject& projector, std::span<const NumberedCamera> wanted);

// Frees a map camera of a document. What the user put below it stays, right after the camera's old
// position in the list and at the same place in the world.
void DeleteMapCamera(host::BaseObject& camera);

}  // namespace kavel
