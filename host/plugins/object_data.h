// The plug-in's side of an object: what it builds and what it does when the scene is evaluated.
#pragma once

#include <vector>

#include "host/plugins/node_data.h"
#include "host/scene/object.h"

namespace host {

class BaseDraw;

enum ObjectFlags : std::int32_t {
  OBJECT_GENERATOR = 4,
  OBJECT_CALL_ADDEXECUTION = 0x8000,
  PLUGINFLAG_HIDE = 0x20000000,
};

// Set while a render builds the scene.
inline constexpr std::int32_t kBuildForRender = 6;

// What a generator may ask while it builds.
struct HierarchyHelp {
  BaseDocument* document = nullptr;
  std::int32_t build_flags = 0;

  // Whether the object was never built or only its cache was marked. An answer of nothing counts
  // as built.
  bool CheckCache(const BaseObject& object) const;
};

// What a build came to: a new tree, the old cache as it is, or nothing to show.
struct VirtualObjects {
  Owned<BaseObject> tree;
  std::vector<Owned<BaseObject>> siblings;  // of the tree's root, behind it
  bool keep_cache = false;

  VirtualObjects() = default;
  // An empty tree is nothing to show.
  template <class Object>
  VirtualObjects(Owned<Object> built) : tree(std::move(built)) {}
  static VirtualObjects Keep() {
    VirtualObjects kept;
    kept.keep_cache = true;
    return kept;
  }
};

// A redraw of a view asks every object twice: first for itself, then for its handles.
enum class DrawPass { kObject, kHandles };
enum class DrawResult { kSkip, kOk };

struct BaseDrawHelp {
  BaseDocument* document = nullptr;
  bool highlighted = false;  // the pointer touches or drags one of the object's handles
};

// Who takes part in one evaluation, and when.
struct ExecutionEntry {
  BaseList2D* node = nullptr;
  std::int32_t priority = 0;
};
using PriorityList = std::vector<ExecutionEntry>;

class ObjectData : public NodeData {
 public:
  virtual bool AddToExecution(BaseObject& object, PriorityList& list);
  virtual void Execute(BaseObject& object, BaseDocument& document, std::int32_t priority);
  // Before the object may be built; marks it dirty when something it reads has changed.
  virtual void CheckDirty(BaseObject& object, BaseDocument& document);
  virtual VirtualObjects GetVirtualObjects(BaseObject& object, const HierarchyHelp* help);
  // What the object draws into a view itself. The host draws what it built.
  virtual DrawResult Draw(BaseObject& object, DrawPass pass, BaseDraw& view,
                          const BaseDrawHelp& help);
  // Along the object's own axes; 0 unless the class knows better.
  virtual void GetDimension(const BaseObject& object, Vector& middle, Vector& radius) const;
};

// Null for the host's own types.
inline ObjectData* ObjectDataOf(const BaseObject& object) {
  return static_cast<ObjectData*>(object.GetNodeData());
}

}  // namespace host
