// What a module registers with the host while it starts. Each call answers false when the host
// refuses: an id that is taken, or no way to make an instance. The console tells it. Main thread.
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
  std::function<std::unique_ptr<ObjectData>()>
      allocate;                      // may answer null: the node is then not made
  String description;                // the resource's name
  const BaseBitmap* icon = nullptr;  // copied; may be missing
  std::int32_t disk_level = 0;
};
bool RegisterObjectPlugin(ObjectRegistration registration);

struct ShaderRegistration {
  std::int32_t id = 0;
  String name;
  std::int32_t flags = 0;
  std::function<std::unique_ptr<NodeData>()> allocate;
  String description;
  std::int32_t disk_level = 0;
};
bool RegisterShaderPlugin(ShaderRegistration registration);

// Before a module is unloaded, when no node of its types is left.
void ForgetRegistrations();

}  // namespace host
