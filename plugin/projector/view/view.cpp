/*
 * Gives other features access to projectors through view pixels. Functions that take an object to
 * drag or measure first resolve it with ViewedProjectorOf, and do nothing or return a neutral
 * value if that fails. A lens-shift drag leaves its starting shift in the projector's state, where
 * later steps find it as their fallback. A handle drag is set up by GrabHandle, and its steps work
 * out the handle again from the current hold. The dock queries lay the dock out anew for the view
 * they are given.
 */
#include "plugin/projector/view/view.h"

#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/hold_modes.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/rules/shift_drag.h"
#include "plugin/projector/view/dock.h"
#include "plugin/projector/view/grabbing.h"
#include "plugin/projector/view/picking.h"
#include "plugin/projector/view/picture_drags.h"

namespace kavel {
namespace {

// How near the origin a pixel must be to pick a projector whose body it misses.
constexpr double kOriginReach = 150;  // in pixels

std::optional<ShiftInset> InsetOf(const ViewedProjector& projector, const host::BaseDraw& view) {
  // Laid out on every call, so the answer follows the current view, data and seat.
  return LayOutDockCell(projector.data, projector.cache, view, projector.state.seat).inset;
}

// The handle by which the host's Move tool moves the projector as it is held now.
Handle MovingHandle(const AimHold& hold) {
  // The axis mode alone is not enough: without a lens anchor the body is moved instead.
  return hold.mode == HoldMode::kAxisCentre && hold.lens_anchor ? Handle::kAxisCentre : kBodyHandle;
}

}  // namespace

std::optional<Point2> ViewPixelToSlide(host::BaseObject* object, const host::BaseDraw& view,
                                       std::int32_t x, std::int32_t y) {
  const auto projector = ViewedProjectorOf(object);
  const std::optional<ShiftInset> inset = projector ? InsetOf(*projector, view) : std::nullopt;
  if (!inset) return std::nullopt;
  return inset->ToRegion(PixelAt(x, y));
}

double ShiftDragGainOf(host::BaseObject* object, const host::BaseDraw& view) {
  const auto projector = ViewedProjectorOf(object);
  const std::optional<ShiftInset> inset = projector ? InsetOf(*projector, view) : std::nullopt;
  if (!inset) return 1;
  // ShiftDragGain sees only the cache, so the offsets there must match the data first.
  RefreshStackTileOffsets(projector->cache, projector->data);
  return ShiftDragGain(projector->cache, inset->scale);
}

void BeginLensShiftDrag(host::BaseObject* object) {
  if (const auto projector = ViewedProjectorOf(object)) {
    projector->state.shift_drag_start = StoredShift(projector->data);
  }
}

void ApplyLensShiftDrag(host::BaseObject* object, bool commit, Point2 shift) {
  const auto projector = ViewedProjectorOf(object);
  if (!projector) return;
  // If no drag was begun, the shift stored now is the fallback, so a wish that cannot be met
  // leaves it where it is.
  StoreReachableShift(projector->data, projector->cache, shift,
                      projector->state.shift_drag_start.value_or(StoredShift(projector->data)));
  if (commit) object->SetDirty(host::DIRTYFLAGS_DATA);
}

std::optional<ScreenBox> HudDockBounds(const host::BaseDraw& view) {
  const std::vector<host::BaseObject*> listed = CollectHudProjectors(view.GetDocument());
  if (listed.empty()) return std::nullopt;
  // The number of listed projectors goes into the layout, so the bounds grow or shrink with it.
  return HudDockBounds(DockInView(view, static_cast<std::int32_t>(listed.size())));
}

LegendLayout HudBlockRectFor(const host::BaseDraw& view, const OverlayPlacement& placement) {
  // Laid out for a single projector, because only the first panel's box is wanted.
  const HudDock dock = DockInView(view, 1, placement);
  // The range limits where the anchor may go; it is not the panel's own box. Its x0 and x1 become
  // x1 and x2 in the result, and likewise for y.
  const ScreenBox& range = dock.anchor_range;
  return {.valid = true,
          .range = {.x1 = range.x0, .x2 = range.x1, .y1 = range.y0, .y2 = range.y1},
          .position = dock.anchor,
          .width = dock.base_width,
          .height = dock.base_height};
}

host::BaseObject* PickGeneratorAt(const host::BaseDocument& document, const host::BaseDraw& view,
                                  std::int32_t x, std::int32_t y) {
  host::BaseObject* selected = document.GetActiveObject();
  if (RecordsOf(selected) == nullptr) return nullptr;
  // The second test keeps a projector within reach when its body is only a few pixels large in the
  // view.
  const bool hit = BodyHitTest(*selected, view, PixelAt(x, y)) ||
                   view.IsPointInRange(selected->GetMg().off, kOriginReach, x, y);
  return hit ? selected : nullptr;
}

bool BeginGeneratorHandleDrag(host::BaseObject* object, bool leave_copy, const host::BaseDraw& view,
                              Point2 pointer) {
  const auto projector = ViewedProjectorOf(object);
  if (!projector) return false;
  const Handle handle = MovingHandle(projector->hold);
  // Moving the body ends an axis hold. It is cleared before the grab, and with no hold
  // MovingHandle still gives the body, so later steps move the same handle.
  if (handle == kBodyHandle) SetAxisHoldMode(*projector, HoldMode::kNone);
  // The axis is decided once, from the pixel of the press. Without one under it, the grab gets
  // nullopt.
  GrabHandle(*projector, view, handle, pointer,
             {.axis = ComputeDragAxisOnScreen(*object, view, pointer), .leave_copy = leave_copy});
  object->SetDirty(host::DIRTYFLAGS_DATA);
  return true;
}

bool MoveGeneratorHandle(host::BaseObject* object, host::BaseDraw& view, std::int32_t qualifier,
                         Point2 pointer) {
  const auto projector = ViewedProjectorOf(object);
  return projector &&
         MoveProjectorHandle(*projector, view, MovingHandle(projector->hold), pointer, qualifier);
}

}  // namespace kavel
