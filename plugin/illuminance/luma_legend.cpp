// The legend of the luma map in a view: a title, the colour scale with its range, and a grip.
#include <array>

#include "engine/display/numbers.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/host_values.h"
#include "plugin/illuminance/luma_overlay.h"
#include "plugin/illuminance/lux_readout.h"
#include "plugin/illuminance/view_frame.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// Strips in the colour scale. On a bar 320 pixels high each one covers 10.
constexpr int kBarSteps = 32;
constexpr host::Vector kTextColour(1);
constexpr host::Vector kGripColour = {0.45, 0.45, 0.5};

// Where the preferences place the projectors' dock as well, until the user moves one of them.
constexpr Point2 kDefaultPlace = {0, 1};
constexpr double kGapToDock = 18;

// The comparisons are inclusive, so boxes that only share an edge overlap too.
bool Overlap(const ScreenBox& dock, const ScreenBox& panel) {
  return dock.x0 <= panel.x1 && dock.x1 >= panel.x0 && dock.y0 <= panel.y1 && dock.y1 >= panel.y0;
}

// The place next to the dock, or above a dock that leaves no room there.
Point2 PlaceBeside(const ScreenBox& dock, const LegendGeometry& legend) {
  const ScreenBox& range = legend.corner_range;
  const ViewRange corners = {range.x0, range.x1, range.y0, range.y1};
  const double right = dock.x1 + kGapToDock;
  if (right <= range.x1) return {RangeFractionX(corners, right), kDefaultPlace.y};
  // The box's bottom edge has to end up the gap above the dock. With dock.y0 = 600 and a height of
  // 200, the top edge goes to 600 - 18 - 200 = 382 and the bottom edge to 582.
  const double height = legend.box.y1 - legend.box.y0;
  return {kDefaultPlace.x, RangeFractionY(corners, dock.y0 - kGapToDock - height)};
}

// Drawing, layout and hit test all take their geometry from here, so the same placement gives the
// same boxes in each. Only the exact default place gives way to the dock; a legend placed
// elsewhere stays there, even over the dock.
std::optional<LegendGeometry> LegendIn(const host::BaseDraw& view,
                                       const OverlayPlacement& placement) {
  const std::optional<ScreenBox> frame = ScreenBoxOf(view);
  if (!frame) return std::nullopt;
  const Point2 place = {placement.x, placement.y};
  const LegendGeometry legend = LayOutLegend(*frame, place, placement.scale);
  if (place != kDefaultPlace) return legend;
  const std::optional<ScreenBox> dock = HudDockBounds(view);
  if (!dock || !Overlap(*dock, legend.panel)) return legend;
  return LayOutLegend(*frame, PlaceBeside(*dock, legend), placement.scale);
}

// Colours in screen space are shown as given, so they match the cells without being made linear.
void DrawBar(host::BaseDraw& view, const ScreenBox& bar, const LumaMapSettings& settings) {
  // Screen y grows downwards, so t = 0 is the bar's bottom edge. With y0 = 100 and y1 = 420, t =
  // 0.5 gives 420 - 320 * 0.5 = 260.
  const auto y_at = [&bar](double t) { return bar.y1 - (bar.y1 - bar.y0) * t; };
  view.SetLightList(-1);
  for (int step = 0; step < kBarSteps; ++step) {
    const double low = static_cast<double>(step) / kBarSteps;
    const double high = static_cast<double>(step + 1) / kBarSteps;
    const host::Vector lower = ToHostColour(LumaScaleColour(settings, low));
    const host::Vector upper = ToHostColour(LumaScaleColour(settings, high));
    const std::array<host::Vector, 4> points = {{{bar.x0, y_at(low), 0},
                                                 {bar.x1, y_at(low), 0},
                                                 {bar.x1, y_at(high), 0},
                                                 {bar.x0, y_at(high), 0}}};
    // The colours follow the order of the points, two at the lower edge and two at the upper. A
    // strip ends at the height and colour where the next one begins, so the scale has no visible
    // joints.
    view.DrawPolygon(points, std::array{lower, lower, upper, upper});
  }
  view.SetLightList(0);
}

void DrawRangeLabel(host::BaseDraw& view, const ScreenBox& bar, double y, double lux) {
  view.DrawHUDText(static_cast<std::int32_t>(bar.x1 + 6), static_cast<std::int32_t>(y) - 7,
                   ToC4DString(FormatLux(lux)));
}

// Three diagonals across the bottom right corner. In a box that ends at (300, 200), size 6 runs
// from (294, 199) to (299, 194).
void DrawGrip(host::BaseDraw& view, const ScreenBox& box) {
  view.SetPen(kGripColour);
  for (const double size : {3, 6, 9}) {
    view.DrawLine2D({box.x1 - size, box.y1 - 1, 0}, {box.x1 - 1, box.y1 - size, 0});
  }
}

}  // namespace

// Needs a filled built_, as Update leaves it. The panel comes first because the bar and the texts
// lie on top of it, and the world matrix is set again at the end for whatever is drawn next.
void LumaMapOverlay::DrawLegend(host::BaseDraw& view) const {
  const std::optional<LegendGeometry> legend = LegendIn(view, PrefsLegendPlacement());
  if (!legend) return;
  view.SetMatrix_Screen();
  FillPanel(view, legend->panel);
  DrawBar(view, legend->bar, built_->settings);
  view.SetPen(kTextColour);
  DrawRangeLabel(view, legend->bar, legend->bar.y0, cells_.Range().hi);
  DrawRangeLabel(view, legend->bar, legend->bar.y1, cells_.Range().lo);
  view.DrawHUDText(static_cast<std::int32_t>(legend->box.x0),
                   static_cast<std::int32_t>(legend->box.y0),
                   cells_.GetSummary().partial ? "Luma Map (partial)" : "Luma Map");
  DrawGrip(view, legend->box);
  view.SetMatrix_Matrix(nullptr, host::Matrix());
}

// Takes the placement from the caller, so a place can be tried without being in the preferences.
// Range and position describe the top left corner of the box, not of the panel.
LegendLayout LumaLegendLayout(const host::BaseDraw& view, const OverlayPlacement& placement) {
  const std::optional<LegendGeometry> legend = LegendIn(view, placement);
  if (!legend) return {};
  const ScreenBox& range = legend->corner_range;
  const ScreenBox& box = legend->box;
  return {.valid = true,
          .range = {.x1 = range.x0, .x2 = range.x1, .y1 = range.y0, .y2 = range.y1},
          .position = {box.x0, box.y0},
          .width = box.x1 - box.x0,
          .height = box.y1 - box.y0};
}

OverlayHit LumaLegendHitTest(const LumaMapOverlay& overlay, const host::BaseDraw* view,
                             std::int32_t x, std::int32_t y) {
  if (view == nullptr || !overlay.HasLegendIn(*view)) return OverlayHit::kNone;
  const std::optional<LegendGeometry> legend = LegendIn(*view, PrefsLegendPlacement());
  if (!legend) return OverlayHit::kNone;
  const Point2 pixel = {static_cast<double>(x), static_cast<double>(y)};
  // The grip is asked before the panel, since a pixel that lies in both has to count as the grip.
  if (legend->grip.Contains(pixel)) return OverlayHit::kGrip;
  return legend->panel.Contains(pixel) ? OverlayHit::kBox : OverlayHit::kNone;
}

}  // namespace kavel
