// What a module registers with the host while it starts. Each call answers false when the host
// refuses. Main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "host/pictures/bitmap.h"
#include "host/plugins/object_data.h"

namespace host {

struct ObjectRegistration {
  std::int32_t id = 0;
  String name;
  std::int32_t flags = 0;
  std::function<Owned<ObjectData>()> allocate;
  String description;  // the resource's name
  const BaseBitmap* icon = nullptr;  // copied; may be missing
  std::int32_t disk_level = 0;
};
bool RegisterObjectPlugin(ObjectRegistration registration);

}  // namespace host
