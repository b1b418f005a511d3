// Base class for the plug-in code behind an object: what it builds, draws and executes when the
// scene is evaluated.
#pragma once

#include <vector>

#include "host/plugins/node_data.h"
#include "host/scene/object.h"
#include "host/viewport/handle_info.h"

namespace host {

class BaseDraw;

enum ObjectFlags : std::int32_t {
  OBJECT_GENERATOR = 4,
  OBJECT_CALL_ADDEXECUTION = 0x8000,
  PLUGINFLAG_HIDE = 0x20000000,
};

// Set while a render builds the scene.
inline constexpr std::int32_t kBuildForRender = 6;

// Context passed to a generator while it builds.
struct HierarchyHelp {
  BaseDocument* document = nullptr;
  std::int32_t build_flags = 0;

  // Whether the object was never built or its cache is marked dirty. A build that returned nothing
  // counts as built.
  bool CheckCache(const BaseObject& object) const;
};

// The result of a build: a new tree, the unchanged old cache, or nothing.
struct VirtualObjects {
  Owned<BaseObject> tree;
  std::vector<Owned<BaseObject>> siblings;  // placed after the tree's root
  bool keep_cache = false;

  VirtualObjects() = default;
  // A null tree shows nothing.
  template <class Object>
  VirtualObjects(Owned<Object> built) : tree(std::move(built)) {}
  static VirtualObjects Keep() {
    VirtualObjects kept;
    kept.keep_cache = true;
    return kept;
  }
};

// A redraw calls every object twice: first for the object, then for its handles.
enum class DrawPass { kObject, kHandles };
enum class DrawResult { kSkip, kOk };

struct BaseDrawHelp {
  BaseDocument* document = nullptr;
  bool highlighted = false;  // one of the object's handles is hovered or dragged
};

// An object or scene hook that takes part in an evaluation, and its priority.
struct ExecutionEntry {
  BaseList2D* node = nullptr;
  std::int32_t priority = 0;
};
using PriorityList = std::vector<ExecutionEntry>;

class ObjectData : public NodeData {
 public:
  virtual bool AddToExecution(BaseObject& object, PriorityList& list);
  virtual void Execute(BaseObject& object, BaseDocument& document, std::int32_t priority);
  // Called before a possible rebuild, to mark the object dirty if one of its inputs changed.
  virtual void CheckDirty(BaseObject& object, BaseDocument& document);
  virtual VirtualObjects GetVirtualObjects(BaseObject& object, const HierarchyHelp* help);
  // Draws the object's overlays into a view. The host draws the built geometry itself.
  virtual DrawResult Draw(BaseObject& object, DrawPass pass, BaseDraw& view,
                          const BaseDrawHelp& help);
  // The bounding box in local coordinates; zero by default.
  virtual void GetDimension(const BaseObject& object, Vector& middle, Vector& radius) const;

  // Handles, numbered from 0. Main thread.
  virtual std::int32_t GetHandleCount(const BaseObject& object) const;
  virtual HandleInfo GetHandle(BaseObject& object, std::int32_t id);
  virtual void SetHandle(BaseObject& object, std::int32_t id, const Vector& position,
                         const HandleInfo& info);
  // The handle at that pixel, or kNoHandle. With QCLICK in the qualifier the class may change the
  // object. The default finds the first handle within 10 pixels.
  virtual std::int32_t DetectHandle(BaseObject& object, BaseDraw& view, std::int32_t x,
                                    std::int32_t y, std::int32_t qualifier);
  // One step of a drag to the pixel (pointer.x, pointer.y). `undo` is a copy of the object from the
  // start of the drag, or null. The default moves the copy's handle and passes it to SetHandle.
  virtual bool MoveHandle(BaseObject& object, BaseObject* undo, const Vector& pointer,
                          std::int32_t id, std::int32_t qualifier, BaseDraw& view);
};

// Returns null for built-in types.
inline ObjectData* ObjectDataOf(const BaseObject& object) {
  return static_cast<ObjectData*>(object.GetNodeData());
}

}  // namespace host
