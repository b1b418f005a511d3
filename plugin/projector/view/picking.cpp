#include "plugin/projector/view/picking.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "plugin/base/scene_walk.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/view/dock.h"
#include "plugin/projector/view/handles.h"

namespace kavel {
namespace {

// In pixels.
constexpr double kPointRange = 10;
constexpr double kIconRim = 4;
constexpr double kAxisFrom = 22;
constexpr double kAxisTo = 150;
constexpr double kAxisRange = 9;
// The part of an axis's length that must be seen. A drag along one that is nearly end-on would move
// the object far along the line of sight.
constexpr double kLeastSeen = 0.25;

bool IsBody(const host::BaseObject& part) {
  const std::string& name = part.GetName().Utf8();
  return name == "Body" || name == "Body (Custom)" || name.starts_with("Stack Body ");
}

// A box that reaches behind the camera has no rectangle on the screen.
bool BoxCovers(const host::BaseObject& body, const host::Projection& projection, Point2 point) {
  const host::Vector radius = body.GetRad();
  if (SquaredLength(radius) < 1e-12) return false;
  const host::Matrix world = body.GetMg();
  const host::Vector middle = body.GetMp();
  host::Vector low(std::numeric_limits<double>::infinity());
  host::Vector high = -low;
  for (int corner = 0; corner < 8; ++corner) {
    const host::Vector side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    const host::Vector place = projection.WorldToScreen(world * (middle + Scaled(radius, side)));
    low = Min(low, place);
    high = Max(high, place);
  }
  return low.z > 0 && ScreenBox{low.x, low.y, high.x, high.y}.Contains(point);
}

bool IsOnGauge(const ViewState& state, const host::BaseDraw& view, Point2 point) {
  return state.gauge.valid && state.gauge_view == &view && state.gauge.panel.Contains(point);
}

std::optional<Handle> IconAt(const HandleIcons& icons, Point2 point) {
  if (icons.body && std::hypot(icons.body->x - point.x, icons.body->y - point.y) <= kPointRange) {
    return kBodyHandle;
  }
  const double reach = PrefsIconSize() / 2 + kIconRim;
  const auto covers = [&](const HudAnchor& anchor) {
    return anchor && ScreenBox::Around(*anchor, reach).Contains(point);
  };
  if (covers(icons.anchors.target)) return Handle::kTarget;
  if (covers(icons.anchors.width)) return Handle::kWidthDrag;
  if (covers(icons.anchors.bank)) return Handle::kBankDrag;
  if (covers(icons.anchors.axis_centre)) return Handle::kAxisCentre;
  return std::nullopt;
}

std::optional<Handle> DockHandleAt(const ViewedProjector& projector, const host::BaseDraw& view,
                                   DockSeat seat, Point2 point) {
  const host::BaseContainer& data = projector.data;
  if (!Get(data, DISPLAY_HUD) || view.GetDocument().GetActiveBaseDraw() != &view) {
    return std::nullopt;
  }
  const DockCell cell = LayOutDockCell(data, projector.cache, view, seat);
  if (!cell.inset) return std::nullopt;
  if (cell.inset->PictureAt(StoredShift(data)).Contains(point)) return Handle::kShiftDrag;
  if (!Get(data, DISPLAY_TOOLBAR)) return std::nullopt;
  const std::optional<std::int32_t> slot = cell.Toolbar(true).SlotAt(point);
  if (!slot) return std::nullopt;
  return kInsetTools[static_cast<std::size_t>(*slot)].handle;
}

}  // namespace

bool BodyHitTest(const host::BaseObject& projector, const host::BaseDraw& view, Point2 point) {
  const host::Projection projection = view.GetProjection();
  for (const host::BaseObject& part : SceneWalk(projector.GetCache())) {
    if (IsBody(part) && BoxCovers(part, projection, point)) return true;
  }
  return false;
}

std::optional<Handle> FindHandleAt(const ViewedProjector& projector, const host::BaseDraw& view,
                                   DockSeat seat, Point2 point, bool control) {
  if (!IsProjectorActive(&projector.object)) return std::nullopt;
  const TrGaugeCache& gauge = projector.state.gauge;
  if (IsOnGauge(projector.state, view, point)) {
    if (control) return gauge.grip.Contains(point) ? Handle::kGaugeResize : Handle::kGaugeDrag;
    if (gauge.editable) return Handle::kRatioDrag;
  }
  if (!control) {
    const HandleIcons icons = HudHandleAnchors(projector, projector.cache.Current(), view);
    if (const auto handle = IconAt(icons, point)) return handle;
    if (const auto handle = DockHandleAt(projector, view, seat, point)) return handle;
  }
  if (BodyHitTest(projector.object, view, point)) return kBodyHandle;
  return std::nullopt;
}

Point2 ScreenGainAlong(const host::Projection& projection, const host::Vector& origin,
                       const host::Vector& axis) {
  const host::Vector from = projection.WorldToScreen(origin);
  const double step = std::max(0.05 * from.z, 0.001);
  const host::Vector to = projection.WorldToScreen(origin + axis * step);
  return {(to.x - from.x) / step, (to.y - from.y) / step};
}

std::optional<host::Vector> ComputeDragAxisOnScreen(const host::BaseObject& object,
                                                    const host::BaseDraw& view, Point2 point) {
  const host::Projection projection = view.GetProjection();
  const host::Matrix own = WithUnitAxes(object.GetMg());
  const host::Vector origin = projection.WorldToScreen(own.off);
  if (!(origin.z > 0)) return std::nullopt;

  const double least_gain = kLeastSeen / projection.PixelSize(origin.z);
  const Point2 offset = {point.x - origin.x, point.y - origin.y};
  const host::Matrix world;
  std::optional<host::Vector> nearest;
  double least = kAxisRange;
  for (const host::Vector& axis : {own.v1, own.v2, own.v3, world.v1, world.v2, world.v3}) {
    const Point2 gain = ScreenGainAlong(projection, own.off, axis);
    const double length = std::hypot(gain.x, gain.y);
    if (!(length >= least_gain)) continue;
    const double along = (offset.x * gain.x + offset.y * gain.y) / length;
    const double across = std::abs(offset.x * gain.y - offset.y * gain.x) / length;
    if (along >= kAxisFrom && along <= kAxisTo && across <= least) {
      least = across;
      nearest = axis;
    }
  }
  return nearest;
}

}  // namespace kavel
