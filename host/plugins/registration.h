// Functions with which a module registers its classes at start-up. Each returns false and prints to
// the console if the host refuses: the id is taken, or there is no allocator. Main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "host/pictures/bitmap.h"
#include "host/plugins/object_data.h"
#include "host/plugins/shader_data.h"

namespace host {

class SceneHookData;
class VideoPostData;

struct ObjectRegistration {
  std::int32_t id = 0;
  String name;
  std::int32_t flags = 0;
  std::function<std::unique_ptr<ObjectData>()>
      allocate;                      // returning null cancels the node's creation
  String description;                // the resource's name
  const BaseBitmap* icon = nullptr;  // copied; may be null
  std::int32_t disk_level = 0;
};
bool RegisterObjectPlugin(ObjectRegistration registration);

struct ShaderRegistration {
  std::int32_t id = 0;
  String name;
  std::int32_t flags = 0;
  std::function<std::unique_ptr<ShaderData>()> allocate;
  String description;
  std::int32_t disk_level = 0;
};
bool RegisterShaderPlugin(ShaderRegistration registration);

// For the classes that the host orders by priority.
template <class Data>
struct RankedRegistration {
  std::int32_t id = 0;
  String name;
  std::int32_t flags = 0;
  std::function<std::unique_ptr<Data>()> allocate;
  String description;
  std::int32_t disk_level = 0;
  std::int32_t priority = 0;
};
// The classes are in host/plugins/video_post_data.h and scene_hook_data.h.
bool RegisterVideoPostPlugin(RankedRegistration<VideoPostData> registration);
// Only documents created afterwards get the hook.
bool RegisterSceneHookPlugin(RankedRegistration<SceneHookData> registration);

// Copies the whole bitmap as the icon of a plug-in id, replacing an earlier one.
bool RegisterIcon(std::int32_t id, const BaseBitmap& icon);

// Call before unloading a module, when no node of its types is left.
void ForgetRegistrations();

}  // namespace host
