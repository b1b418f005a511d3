// Which projectors have a panel in the dock, and where the parts of a panel lie. Serves both
// drawing and picking. Pixels. Main thread.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/display/shift_inset.h"
#include "host/scene/document.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/view/view_state.h"

namespace kavel {

// Selected, or set to be drawn anyway.
bool IsShownInViews(const host::BaseObject& projector);

// In document order, which is the order of the panels.
std::vector<host::BaseObject*> CollectHudProjectors(const host::BaseDocument& document);
// Brings the projector's seat up to date, once in each redraw of the active view. The first
// projector to ask assigns the seats of all, so that the document is walked only once.
void TakeDockSeat(const host::BaseObject& projector, ViewState& state);

HudDock DockInView(const host::BaseDraw& view, std::int32_t count,
                   const OverlayPlacement& placement = PrefsHudPlacement());

// The toolbar from left to right.
struct InsetTool {
  Handle handle;
  HudIcon icon;
};
inline constexpr std::array<InsetTool, kInsetToolCount> kInsetTools = {{
    {kBodyHandle, HudIcon::kProjector},
    {Handle::kAxisCentre, HudIcon::kAxisCentre},
    {Handle::kTarget, HudIcon::kLensShift},
    {Handle::kWidthDrag, HudIcon::kScreenWidth},
    {Handle::kBankDrag, HudIcon::kBanking},
}};

struct DockCell {
  HudPanel panel;
  std::optional<ShiftInset> inset;  // nullopt for a lens without a shift region
  bool wants_toolbar = false;

  bool HasToolbar() const { return inset && wants_toolbar; }
  // In a dock of several, a panel needs its name to be told from the others.
  bool HasName() const { return wants_toolbar || panel.count > 1; }
  ScreenBox Backdrop() const;
  ScreenBox NameBand() const;
  bool Contains(Point2 point) const {
    return Backdrop().Contains(point) || (HasName() && NameBand().Contains(point));
  }
  // Of the region, or of the circle that stands in for it.
  double Radius() const;
  // Where the first panel has the dock's grip.
  Point2 HudPanelCorner() const;
  InsetToolbar Toolbar(bool shown) const;
};

// The cache must be current.
DockCell LayOutDockCell(const host::BaseContainer& data, const RecordCache& cache,
                        const host::BaseDraw& view, DockSeat seat);

}  // namespace kavel
