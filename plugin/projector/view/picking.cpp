/*
 * Finds the part of a projector under a pixel, and the handle that a press there would take. Two
 * touch functions, one for each drawing pass, are tried from the top down, and within each the
 * projectors from last to first, so what was drawn last wins. FindHandleAt puts the question for
 * one projector: its own quick tests come first, then the search over all projectors, and at last
 * its body. The functions at the end measure how axes appear on the screen, to choose one for a
 * drag.
 */
#include "plugin/projector/view/picking.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <ranges>

#include "plugin/base/projector_link_hook.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/optics/viewport_gauge.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/view/dock.h"
#include "plugin/projector/view/handles.h"

namespace kavel {
namespace {

// In pixels.
constexpr double kLensPointSize = 7;
constexpr double kLensPointRange = 10;
constexpr double kIconRim = 4;
constexpr double kGripReach = 6;
constexpr double kGripInset = 4;  // of its centre from the panel's corner
constexpr double kAxisFrom = 22;
constexpr double kAxisTo = 150;
constexpr double kAxisRange = 9;
// The part of an axis's length that must be seen. A drag along one that is nearly end-on would move
// the object far along the line of sight.
constexpr double kLeastSeen = 0.25;

bool IsBody(const host::BaseObject& part) {
  const std::string& name = part.GetName().Utf8();
  // Parts are recognized by name alone, so these strings must match the names given where the
  // parts are built. A body under another name could no longer be picked.
  return name == "Body" || name == "Body (Custom)" || name.starts_with("Stack Body ");
}

// False also if the ray starts in the box.
bool EntersBox(const host::BaseObject& box, const host::Ray& ray) {
  const host::Vector radius = box.GetRad();
  if (SquaredLength(radius) < 1e-12) return false;
  const host::Matrix to_box = Inverse(box.GetMg());
  const host::Vector from = to_box * ray.origin - box.GetMp();
  const host::Vector along = TransformDirection(to_box, ray.direction);
  double enters = 0;
  double leaves = std::numeric_limits<double>::infinity();
  // Cuts the ray with the three pairs of planes; it hits if the latest entry comes before the
  // earliest exit. Spans of 2 to 4 and 3 to 5 give an entry at 3 and an exit at 4, a hit. With 5
  // to 7 as the second span it would enter at 5, after leaving at 4.
  for (int axis = 0; axis < 3; ++axis) {
    // A ray parallel to the planes divides by zero. Between them the infinities have opposite
    // signs and change nothing; outside they have the same sign, which makes a miss. On a plane
    // the result may be NaN, which std::fmin and std::fmax pass over for the other operand.
    const double low = (-radius[axis] - from[axis]) / along[axis];
    const double high = (radius[axis] - from[axis]) / along[axis];
    enters = std::fmax(enters, std::fmin(low, high));
    leaves = std::fmin(leaves, std::fmax(low, high));
  }
  return enters > 0 && enters <= leaves;
}

bool IsOnLensPoint(const HandleIcons& icons, Point2 point, double range) {
  return icons.body && std::hypot(icons.body->x - point.x, icons.body->y - point.y) <= range;
}

HandleIcons IconsOf(const ViewedProjector& projector, const host::BaseDraw& view) {
  return HudHandleAnchors(projector, projector.cache.Current(), view);
}

// Whether a drag of the handle has an effect. The tools and icons are shown all the same.
bool IsUsable(const host::BaseContainer& data, Handle handle) {
  if (handle == Handle::kWidthDrag) return ViewportTrEditable(data);
  return handle != Handle::kBankDrag || HasBankDial(data);
}

TouchedPart Touched(const ViewedProjector& projector, ProjectorPart part,
                    std::optional<Handle> handle) {
  // Only the handle is dropped. The part still counts as touched, so a press on it does not fall
  // through to what lies beneath.
  if (handle && !IsUsable(projector.data, *handle)) handle.reset();
  return {&projector.object, part, handle};
}

std::optional<DockCell> DockCellIn(const ViewedProjector& projector, const host::BaseDraw& view) {
  // The panel is laid out for one view, so in any other this projector has no cell to touch.
  if (projector.state.dock_view != &view) return std::nullopt;
  return LayOutDockCell(projector.data, projector.cache, view, projector.state.seat);
}

// What the handle pass draws.
std::optional<TouchedPart> TouchHandles(const ViewedProjector& projector,
                                        const host::BaseDraw& view, Point2 point, bool control) {
  if (const auto cell = DockCellIn(projector, view); cell && cell->HasToolbar()) {
    const InsetToolbar toolbar = cell->Toolbar(true);
    const std::optional<std::int32_t> slot = toolbar.SlotAt(point);
    // With control held a tool offers no handle, but the toolbar still takes the point in the test
    // below.
    if (slot && !control) {
      return Touched(projector, ProjectorPart::kDock,
                     kInsetTools[static_cast<std::size_t>(*slot)].handle);
    }
    // In a small panel the icons are wider than their row.
    if (slot || toolbar.Row().Contains(point)) {
      return Touched(projector, ProjectorPart::kDock, std::nullopt);
    }
  }
  const HandleIcons icons = IconsOf(projector, view);
  // Icons are hit within a circle: one of 32 pixels reaches 16 + 4 = 20 pixels from its centre.
  const double reach = PrefsIconSize() / 2 + kIconRim;
  // Backwards through the drawing order, so where two icons overlap the upper one is found.
  for (const SceneIcon& icon : std::views::reverse(kSceneIcons)) {
    const HudAnchor& anchor = icons.anchors.*icon.anchor;
    if (anchor && std::hypot(anchor->x - point.x, anchor->y - point.y) <= reach) {
      return Touched(projector, ProjectorPart::kIcon, icon.handle);
    }
  }
  if (!IsOnLensPoint(icons, point, kLensPointSize / 2)) return std::nullopt;
  return Touched(projector, ProjectorPart::kLensPoint, kBodyHandle);
}

// What the object pass draws over the scene.
std::optional<TouchedPart> TouchPanels(const ViewedProjector& projector, const host::BaseDraw& view,
                                       Point2 point, bool control) {
  if (const auto cell = DockCellIn(projector, view)) {
    const Point2 corner = cell->HudPanelCorner();
    // Tested before the panel as a whole, which would otherwise take the points that both share.
    if (cell->panel.index == 0 &&
        ScreenBox::Around({corner.x - kGripInset, corner.y - kGripInset}, kGripReach)
            .Contains(point)) {
      return Touched(projector, ProjectorPart::kDockGrip, std::nullopt);
    }
    if (cell->Contains(point)) {
      // The picture is sought at the stored shift, so the area that starts a shift drag moves
      // along with it.
      const bool on_picture = cell->inset && !control &&
                              cell->inset->PictureAt(StoredShift(projector.data)).Contains(point);
      return Touched(projector, ProjectorPart::kDock,
                     on_picture ? std::optional(Handle::kShiftDrag) : std::nullopt);
    }
  }
  const TrGaugeCache& gauge = projector.state.gauge;
  // The layout is in pixels of the view it was made for, so it says nothing about a point in
  // another view.
  if (!gauge.valid || projector.state.gauge_view != &view || !gauge.panel.Contains(point)) {
    return std::nullopt;
  }
  std::optional<Handle> handle;
  // Control is for arranging the gauge: the grip resizes it and the rest moves it. Without control
  // only an editable ratio can be dragged, yet a fixed gauge still covers what is behind it.
  if (control) {
    handle = gauge.grip.Contains(point) ? Handle::kGaugeResize : Handle::kGaugeDrag;
  } else if (gauge.editable) {
    handle = Handle::kRatioDrag;
  }
  return Touched(projector, ProjectorPart::kGauge, handle);
}

// From the top down. A pass draws the projectors in document order.
constexpr std::array kPasses = {TouchHandles, TouchPanels};

// Whether the point shows the projector's body, or is so near to its lens point that it counts for
// it. That reaches over the scene, but not over other projectors.
bool ShowsBody(const ViewedProjector& projector, const host::BaseDraw& view, Point2 point) {
  const bool near_lens = IsOnLensPoint(IconsOf(projector, view), point, kLensPointRange);
  if (!near_lens && !BodyHitTest(projector.object, view, point)) return false;
  SceneRays* rays = GetSceneRays(&view.GetDocument());
  const auto seen = rays != nullptr ? rays->FindSeen(view, point) : std::nullopt;
  // Null if there are no rays, nothing was hit, or what was hit belongs to no projector. A body
  // behind a wall therefore does not count, unless the point is near its lens point.
  const host::BaseObject* shown = seen ? seen->projector : nullptr;
  return shown == &projector.object || (near_lens && shown == nullptr);
}

}  // namespace

bool BodyHitTest(const host::BaseObject& projector, const host::BaseDraw& view, Point2 point) {
  const host::Ray ray = view.GetProjection().RayThrough(point.x, point.y);
  for (const host::BaseObject& part : SceneWalk(projector.GetCache())) {
    // The bounding box can be hit beside the visible shape, which is why ShowsBody also asks what
    // is really seen at the point.
    if (IsBody(part) && EntersBox(part, ray)) return true;
  }
  return false;
}

std::optional<TouchedPart> FindTouchedPart(const host::BaseDraw& view, Point2 point, bool control) {
  std::vector<host::BaseObject*> shown = CollectSceneProjectors(&view.GetDocument());
  // Removed before the search, so a projector that is not shown cannot cover one that is.
  std::erase_if(shown, [](const host::BaseObject* each) {
    return !IsProjectorActive(each) || !IsShownInViews(*each);
  });
  // The passes are the outer loop because all projectors draw one pass before the next. An icon
  // thus wins over any panel, whichever projector comes later in the document.
  for (const auto touch : kPasses) {
    for (host::BaseObject* object : std::views::reverse(shown)) {
      const auto projector = ViewedProjectorOf(object);
      const auto touched = projector ? touch(*projector, view, point, control) : std::nullopt;
      if (touched) return touched;
    }
  }
  return std::nullopt;
}

std::optional<Handle> FindHandleAt(const ViewedProjector& projector, const host::BaseDraw& view,
                                   Point2 point, bool control) {
  if (!IsProjectorActive(&projector.object)) return std::nullopt;
  const bool shows_body = ShowsBody(projector, view, point);
  const auto touches = [&](auto touch) {
    return touch(projector, view, point, control).has_value();
  };
  // Most projectors are not there at all, which spares a look at all others.
  if (!shows_body && std::ranges::none_of(kPasses, touches)) return std::nullopt;
  if (const auto touched = FindTouchedPart(view, point, control)) {
    // A touched part settles the matter. If it belongs to another projector, or has no usable
    // handle, the answer is empty and does not fall back to the body behind it.
    return touched->projector == &projector.object ? touched->handle : std::nullopt;
  }
  return shows_body ? std::optional(kBodyHandle) : std::nullopt;
}

Point2 ScreenGainAlong(const host::Projection& projection, const host::Vector& origin,
                       const host::Vector& axis) {
  const host::Vector from = projection.WorldToScreen(origin);
  // The step grows with the depth, so the gain is measured over a similar stretch of the screen
  // near and far: a depth of 200 gives a step of 10. The floor keeps the divisor positive at any
  // depth.
  const double step = std::max(0.05 * from.z, 0.001);
  const host::Vector to = projection.WorldToScreen(origin + axis * step);
  return {(to.x - from.x) / step, (to.y - from.y) / step};
}

std::optional<host::Vector> ComputeDragAxisOnScreen(const host::BaseObject& object,
                                                    const host::BaseDraw& view, Point2 point) {
  const host::Projection projection = view.GetProjection();
  // With unit axes the gains are pixels per world unit whatever the object's scale, as the
  // comparison with the least gain needs.
  const host::Matrix own = WithUnitAxes(object.GetMg());
  const host::Vector origin = projection.WorldToScreen(own.off);
  if (!(origin.z > 0)) return std::nullopt;

  // An axis square to the line of sight gains one unit's worth of pixels per unit. At 0.5 units
  // per pixel that is 2, so one showing less than 0.5 is passed over.
  const double least_gain = kLeastSeen / projection.PixelSize(origin.z);
  const Point2 offset = {point.x - origin.x, point.y - origin.y};
  // The default matrix is the identity, so its axes are those of the world.
  const host::Matrix world;
  std::optional<host::Vector> nearest;
  double least = kAxisRange;
  for (const host::Vector& axis : {own.v1, own.v2, own.v3, world.v1, world.v2, world.v3}) {
    const Point2 gain = ScreenGainAlong(projection, own.off, axis);
    const double length = std::hypot(gain.x, gain.y);
    if (!(length >= least_gain)) continue;
    // The offset is split along and across the axis as seen: a gain of (2, 0) and an offset of
    // (60, 5) give 60 along and 5 across, which is within range. Points on the negative side of an
    // axis do not count.
    const double along = (offset.x * gain.x + offset.y * gain.y) / length;
    const double across = std::abs(offset.x * gain.y - offset.y * gain.x) / length;
    // Equality passes, so of two axes equally near the later one wins: where an object's axis
    // coincides with the world's, it is the world's.
    if (along >= kAxisFrom && along <= kAxisTo && across <= least) {
      least = across;
      nearest = axis;
    }
  }
  return nearest;
}

}  // namespace kavel
