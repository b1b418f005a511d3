/*
 * Creates render settings and video posts through NodeKeeper and keeps the posts attached to their
 * settings. A post goes through Carry when it is inserted, and again whenever its settings enter
 * or leave a document.
 */
#include "host/scene/render_data.h"

#include "host/scene/node_keeper.h"

namespace host {

BaseVideoPost::BaseVideoPost(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : BaseList2D(type, std::move(plugin)) {}

Owned<BaseVideoPost> BaseVideoPost::Alloc(std::int32_t type) {
  return NodeKeeper::Make<BaseVideoPost>(type);
}

Owned<BaseList2D> BaseVideoPost::MakeAlike() const {
  return NodeKeeper::MakeOrKeep<BaseVideoPost>(GetType());
}

RenderData::RenderData(std::int32_t type, std::unique_ptr<NodeData> plugin)
    : BaseList2D(type, std::move(plugin)) {}

Owned<RenderData> RenderData::Alloc(std::int32_t type) {
  return NodeKeeper::Make<RenderData>(type);
}

Owned<BaseList2D> RenderData::MakeAlike() const {
  return NodeKeeper::MakeOrKeep<RenderData>(GetType());
}

// Clears the document of the settings and their posts first, then takes the node out of its list
// and hands it to the caller.
Owned<RenderData> RenderData::Remove() {
  if (!IsListed()) return nullptr;
  EnterDocument(nullptr);
  return List()->Take(this);
}

void RenderData::EnterDocument(BaseDocument* document) {
  SetDocument(document);
  for (BaseVideoPost* post = GetFirstVideoPost(); post != nullptr; post = post->GetNext()) {
    Carry(*post);
  }
}

BaseVideoPost* RenderData::InsertVideoPost(Owned<BaseVideoPost> post, BaseVideoPost* pred) {
  BaseVideoPost* placed = posts_.Insert(std::move(post), pred);
  // A failed insertion marks nothing as changed.
  if (placed == nullptr) return nullptr;
  Carry(*placed);
  SetDirty(DIRTYFLAGS_DATA);
  return placed;
}

}  // namespace host
