/*
 * Selects, moves and drags handles in a view, starting from the current pointer. Both kinds of
 * drag go through Drag, which owns the undo step and repeats one cycle: change the objects,
 * execute the passes, redraw, run a turn of the loop, advance the pointer. AdvancePointer tells
 * whether the gesture goes on, has ended or was escaped. Since a turn of the loop can delete
 * objects or close the document, objects are held as links and the document is checked after each
 * turn.
 */
#include "host/driver/view_drags.h"

#include <functional>
#include <limits>
#include <optional>
#include <vector>

#include "host/driver/edits.h"
#include "host/loop/events.h"
#include "host/loop/loop.h"
#include "host/plugins/guard.h"
#include "host/plugins/object_data.h"
#include "host/render/shown_meshes.h"
#include "host/render/triangle_scene.h"
#include "host/system/pointer.h"
#include "host/viewport/redraw.h"

namespace host {
namespace {

// The undo step and the loop of one drag. Jobs may free the objects, or close the document.
class Drag {
 public:
  // Opens the undo step that Run closes, so a Drag that is made must also be run.
  Drag(BaseDocument& document, const std::vector<BaseObject*>& objects) : document_(document) {
    document.StartUndo();
    for (BaseObject* object : objects) {
      document.AddUndo(UndoKind::kChange, object);
      objects_.emplace_back(object);
    }
  }

  // Takes the steps that remain, calling `move` with the index of each object and the object.
  void Run(const std::function<void(std::size_t, BaseObject&)>& move, PointerProgress progress) {
    // The caller has already taken the first step and passes its result in. Anything but kMoved
    // skips the loop and goes straight to the ending.
    for (; progress == PointerProgress::kMoved; progress = AdvancePointer()) {
      ForEachObject(move);
      document_.ExecutePasses();
      RedrawAllViews(document_);
      RunTurn();
      // The document may be gone now, so nothing more of it is touched, not even to end the undo
      // step.
      if (!IsOpenDocument(&document_)) return;
    }
    ForEachObject([](std::size_t, BaseObject& object) { object.Message(MSG_DRAG_ENDED); });
    document_.EndUndo();
    // The step has to be closed first, so that this undo takes back the whole drag.
    if (progress == PointerProgress::kEscaped) document_.DoUndo();
    EventAdd();
  }

 private:
  void ForEachObject(const std::function<void(std::size_t, BaseObject&)>& visit) const {
    for (std::size_t i = 0; i < objects_.size(); ++i) {
      // A deleted object is skipped but keeps its place in the list, so the indices still match
      // the caller's.
      if (BaseList2D* object = objects_[i].GetLink(&document_)) {
        visit(i, static_cast<BaseObject&>(*object));
      }
    }
  }

  BaseDocument& document_;
  std::vector<BaseLink> objects_;
};

std::int32_t DetectHandle(BaseObject& object, BaseDraw& view, std::int32_t extra_bits) {
  ObjectData* plugin = ObjectDataOf(object);
  if (plugin == nullptr) return kNoHandle;
  // The plugin gets whole pixels: the casts cut the fraction off, so 12.7 becomes 12.
  const PointerState pointer = GetPointer();
  return CallModule("ObjectData::DetectHandle", [&] {
    return plugin->DetectHandle(object, view, static_cast<std::int32_t>(pointer.x),
                                static_cast<std::int32_t>(pointer.y),
                                pointer.qualifier | extra_bits);
  });
}

// For an object in a cache, the generator in the document's own tree.
BaseObject* DocumentObjectOf(BaseObject* object) {
  // An object without a parent but with a generator is the root of a cache, and the generator
  // takes its place. For a mesh M below N, where N is the cache root of G and G lies below P in
  // the document, the climb passes M, N, G and P and yields G. With nested generators the
  // outermost wins; an object outside a cache is returned as it is.
  for (BaseObject* each = object; each->GetUpOrGenerator(); each = each->GetUpOrGenerator()) {
    if (each->GetUp() == nullptr) object = each->GetUpOrGenerator();
  }
  return object;
}

struct Pick {
  BaseObject* object = nullptr;
  double depth = 0;
};

std::optional<Pick> PickAtPointer(const BaseDraw& view) {
  const ShownScene shown = CollectShownScene(view.GetDocument(), Audience::kEditor);
  const auto scene = TriangleScene::Build(SoupOf(shown));
  if (scene == nullptr) return std::nullopt;
  // The range starts at the view's nearest depth, so geometry closer than that is not picked.
  const std::optional<TriangleHit> hit =
      scene->FindNearest(view.GetProjection().RayThrough(GetPointer().x, GetPointer().y),
                         {view.GetNearestDepth(), std::numeric_limits<double>::infinity()});
  if (!hit) return std::nullopt;
  auto* mesh = const_cast<PolygonObject*>(shown.meshes[hit->triangle->mesh].object);
  return Pick{DocumentObjectOf(mesh), hit->distance};
}

// The grabbed point, at `depth`, stays under the pointer.
void MoveSelection(BaseDraw& view, double depth) {
  // Taken once, so the grabbed point and the later positions use the same mapping.
  const Projection projection = view.GetProjection();
  const auto under_pointer = [&] {
    return projection.ScreenToWorld({GetPointer().x, GetPointer().y, depth});
  };
  const Vector grabbed = under_pointer();
  PointerProgress progress = AdvancePointer();
  // Steps that leave the point where it was are passed over. A press that never moves thus returns
  // below, before Drag would open an undo step.
  while (progress == PointerProgress::kMoved && under_pointer() == grabbed) {
    progress = AdvancePointer();
  }
  if (progress != PointerProgress::kMoved) return;

  // Leaves out objects below another selected one, which move along with their parent.
  const std::vector<BaseObject*> objects = SelectedTrees(view.GetDocument());
  std::vector<Vector> starts;
  for (const BaseObject* object : objects) starts.push_back(object->GetMg().off);
  const auto move = [&](std::size_t index, BaseObject& object) {
    object.SetAbsPos(starts[index] + (under_pointer() - grabbed));
  };
  Drag(view.GetDocument(), objects).Run(move, progress);
}

}  // namespace

BaseObject* FindHandleOwner(BaseDraw& view) {
  for (BaseObject* object : view.GetDocument().GetActiveObjects()) {
    if (DetectHandle(*object, view, 0) != kNoHandle) return object;
  }
  return nullptr;
}

void DragHandle(BaseDraw& view, BaseObject& object) {
  CapturePointer();
  view.SetHighlighted(&object);
  // Made before the click is sent to the plugin, so that what the plugin changes on the click
  // belongs to the same undo step.
  Drag drag(view.GetDocument(), {&object});
  const std::int32_t id = DetectHandle(object, view, QCLICK);
  // Taken after the click and kept for the whole drag, so that each call of MoveHandle can work
  // from the same starting state.
  const Owned<BaseObject> at_start = object.GetClone();
  const auto move = [&](std::size_t, BaseObject& dragged) {
    const PointerState pointer = GetPointer();
    CallModule("ObjectData::MoveHandle", [&] {
      return ObjectDataOf(dragged)->MoveHandle(dragged, at_start.get(), {pointer.x, pointer.y, 0},
                                               id, pointer.qualifier, view);
    });
  };
  // If the click finds no handle, no move is made and MoveHandle is not called with kNoHandle, but
  // Run still sends the end message and closes the undo step.
  drag.Run(move, id == kNoHandle ? PointerProgress::kReleased : AdvancePointer());
}

void SelectAndMove(BaseDraw& view) {
  CapturePointer();
  BaseDocument& document = view.GetDocument();
  const std::optional<Pick> pick = PickAtPointer(view);
  // A press on a selected object keeps the selection, so that several can be dragged.
  if (!pick || !pick->object->GetBit(BIT_ACTIVE)) {
    document.SetActiveObject(pick ? pick->object : nullptr);
    EventAdd();
  }
  // The depth of the pick is needed even if the object was selected already: it sets the plane in
  // which the grabbed point moves.
  if (pick && document.GetActiveTool() == kMoveTool) MoveSelection(view, pick->depth);
}

}  // namespace host
