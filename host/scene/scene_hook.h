// Scene hooks: every document holds one node of each registered hook class, created and freed with
// it. The node's container is saved with the document.
#pragma once

#include "host/scene/node.h"
#include "host/system/live.h"

namespace host {

class BaseSceneHook : public BaseList2D, public ListMember<BaseSceneHook> {
 public:
  // Null when the type is unknown or refused.
  static Owned<BaseSceneHook> Alloc(std::int32_t type);
  ~BaseSceneHook() override { LeaveLinks(); }

 private:
  friend class NodeKeeper;
  friend class BaseDocument;
  BaseSceneHook(std::int32_t type, std::unique_ptr<NodeData> plugin);
  Owned<BaseList2D> MakeAlike() const override;

  LiveCount live_{"BaseSceneHook"};
};

}  // namespace host
