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

// In pixels.
constexpr double kGripReach = 6;
constexpr double kGripInset = 4;  // of its centre from the panel's corner
constexpr double kOriginReach = 150;

std::optional<ShiftInset> InsetOf(const ViewedProjector& projector, const host::BaseDraw& view) {
  return LayOutDockCell(projector.data, projector.cache, view, FindDockSeat(projector.object))
      .inset;
}

bool IsOnDockGrip(const ViewedProjector& first, const host::BaseDraw& view, std::int32_t count,
                  Point2 point) {
  const Point2 corner = LayOutDockCell(first.data, first.cache, view, {0, count}).HudPanelCorner();
  return ScreenBox::Around({corner.x - kGripInset, corner.y - kGripInset}, kGripReach)
      .Contains(point);
}

// The handle by which the host's Move tool moves the projector as it is held now.
Handle MovingHandle(const AimHold& hold) {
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
  StoreReachableShift(projector->data, projector->cache, shift,
                      projector->state.shift_drag_start.value_or(StoredShift(projector->data)));
  if (commit) object->SetDirty(host::DIRTYFLAGS_DATA);
}

host::BaseObject* FindGeneratorAtHandle(const host::BaseDocument& document,
                                        const host::BaseDraw& view, std::int32_t x,
                                        std::int32_t y) {
  const std::vector<host::BaseObject*> listed = CollectHudProjectors(document);
  DockSeat seat = {.count = static_cast<std::int32_t>(listed.size())};
  for (host::BaseObject* object : listed) {
    const auto projector = ViewedProjectorOf(object);
    if (projector &&
        FindHandleAt(*projector, view, seat, PixelAt(x, y), false) == Handle::kShiftDrag) {
      return object;
    }
    ++seat.index;
  }
  return nullptr;
}

OverlayHit HitTestGeneratorHud(const host::BaseDocument& document, const host::BaseDraw& view,
                               std::int32_t x, std::int32_t y) {
  const std::vector<host::BaseObject*> listed = CollectHudProjectors(document);
  if (listed.empty()) return OverlayHit::kNone;
  const auto count = static_cast<std::int32_t>(listed.size());
  const auto first = ViewedProjectorOf(listed.front());
  if (first && IsOnDockGrip(*first, view, count, PixelAt(x, y))) return OverlayHit::kGrip;
  return HudDockContains(DockInView(view, count), PixelAt(x, y)) ? OverlayHit::kBox
                                                                 : OverlayHit::kNone;
}

LegendLayout HudBlockRectFor(const host::BaseDraw& view, const OverlayPlacement& placement) {
  const HudDock dock = DockInView(view, 1, placement);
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
  const bool hit = BodyHitTest(*selected, view, PixelAt(x, y)) ||
                   view.IsPointInRange(selected->GetMg().off, kOriginReach, x, y);
  return hit ? selected : nullptr;
}

bool BeginGeneratorHandleDrag(host::BaseObject* object, bool leave_copy, const host::BaseDraw& view,
                              Point2 pointer) {
  const auto projector = ViewedProjectorOf(object);
  if (!projector) return false;
  const Handle handle = MovingHandle(projector->hold);
  if (handle == kBodyHandle) SetAxisHoldMode(*projector, HoldMode::kNone);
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
