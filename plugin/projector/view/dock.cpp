/*
 * Gives each listed projector a seat in the dock and works out from it where the parts of its
 * panel lie. TakeDockSeat stores the seat in the projector's view state, and LayOutDockCell later
 * turns it into a DockCell. The cell derives its boxes on demand from the shift inset or, without
 * one, from a circle. No box is stored, so whoever needs one lays the cell out again from the same
 * seat and settings.
 */
#include "plugin/projector/view/dock.h"

#include <algorithm>

#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/view/primitives.h"

namespace kavel {
namespace {

// In picture widths.
constexpr double kStandInRadius = 0.65;

bool HasPanel(const host::BaseObject& projector) {
  return Get(projector.Data(), DISPLAY_HUD) && IsShownInViews(projector);
}

void AssignDockSeats(const host::BaseDocument& document) {
  const std::vector<host::BaseObject*> listed = CollectHudProjectors(document);
  DockSeat seat = {.count = static_cast<std::int32_t>(listed.size())};
  for (host::BaseObject* object : listed) {
    if (const auto projector = ViewedProjectorOf(object)) {
      // Each seat carries the full count along with its own index: three listed projectors get 0,
      // 1 and 2, each of 3.
      projector->state.seat = seat;
      projector->state.seat_is_fresh = true;
    }
    // Counts on even when no state could be reached, so that the later panels keep their places
    // within the count.
    ++seat.index;
  }
}

}  // namespace

bool IsShownInViews(const host::BaseObject& projector) {
  return projector.GetBit(host::BIT_ACTIVE) || Get(projector.Data(), DISPLAY_UNSELECTED);
}

std::vector<host::BaseObject*> CollectHudProjectors(const host::BaseDocument& document) {
  std::vector<host::BaseObject*> listed = CollectSceneProjectors(&document);
  std::erase_if(listed, [](const host::BaseObject* projector) { return !HasPanel(*projector); });
  return listed;
}

// The flag is used up by each call. If A asks first, it finds no fresh seat and assigns those of A
// and B; B then finds its own fresh and only clears it, and the next redraw starts over. A second
// call in the same redraw would walk the document again.
void TakeDockSeat(const host::BaseObject& projector, ViewState& state) {
  if (!state.seat_is_fresh && HasPanel(projector) && projector.GetDocument() != nullptr) {
    AssignDockSeats(*projector.GetDocument());
  }
  state.seat_is_fresh = false;
}

HudDock DockInView(const host::BaseDraw& view, std::int32_t count,
                   const OverlayPlacement& placement) {
  return HudDockLayout(FrameOf(view), count,
                       {.position = {placement.x, placement.y},
                        .scale = placement.scale,
                        .text_size = PrefsTextSize()});
}

ScreenBox DockCell::Backdrop() const {
  // Without an inset, a panel of size 100 has a radius of 65 and reaches 69 pixels from its
  // centre.
  return inset && HasName() ? Toolbar(wants_toolbar).panel
                            : ScreenBox::Around(panel.centre, Radius() + 4);
}

ScreenBox DockCell::NameBand() const {
  if (inset) return Toolbar(wants_toolbar).band;
  const ScreenBox box = Backdrop();
  // Straddles the upper edge of the box: 14 pixels outside and 11 inside, 25 in all.
  return {box.x0, box.y0 - 14, box.x1, box.y0 + 11};
}

double DockCell::Radius() const {
  return inset ? inset->mean_radius : kStandInRadius * panel.size;
}

Point2 DockCell::HudPanelCorner() const {
  // Laid out as if the toolbar were hidden, so that the grip stays put when the toolbar is
  // switched on.
  const ScreenBox box = Toolbar(false).panel;
  return {box.x1, box.y1};
}

InsetToolbar DockCell::Toolbar(bool shown) const {
  return InsetToolbarLayout(shown, panel.centre, Radius(), PrefsTextSize());
}

DockCell LayOutDockCell(const host::BaseContainer& data, const RecordCache& cache,
                        const host::BaseDraw& view, DockSeat seat) {
  const HudPanel panel = HudPanelPlacement(DockInView(view, seat.count), seat.index);
  return {panel, ShiftInsetMapping(cache.shift_region, panel, IsCustom(data)),
          Get(data, DISPLAY_TOOLBAR)};
}

}  // namespace kavel
