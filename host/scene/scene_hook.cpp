/*
 * Creates scene hook nodes through NodeKeeper, either for a requested type or, in MakeAlike, for
 * the type of an existing hook.
 */
#include "host/scene/scene_hook.h"

#include "host/scene/node_keeper.h"

namespace host {

BaseSceneHook::BaseSceneHook(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : BaseList2D(type, std::move(plugin)) {}

Owned<BaseSceneHook> BaseSceneHook::Alloc(std::int32_t type) {
  return NodeKeeper::Make<BaseSceneHook>(type);
}

Owned<BaseList2D> BaseSceneHook::MakeAlike() const {
  return NodeKeeper::MakeOrKeep<BaseSceneHook>(GetType());
}

}  // namespace host
