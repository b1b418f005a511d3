/*
 * Paints the gauge from a finished layout, in pixels of the view. The screen matrix is set first,
 * and then the parts follow from back to front: backdrop, ticks with labels, lens bars, marker and
 * grip, so a later one covers an earlier one. Positions are worked out in gauge axes, with x along
 * the scale, and converted for drawing, so the same code serves a horizontal and a vertical gauge.
 */
#include "plugin/projector/view/gauge_drawing.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/display/colours.h"
#include "engine/display/gauge_picking.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/view/primitives.h"

namespace kavel {
namespace {

constexpr host::Vector kInnerTickColour = {0.24, 0.24, 0.28};
constexpr host::Vector kOuterTickColour = {0.55, 0.55, 0.6};
constexpr host::Vector kMarkerColour = {1, 1, 1};
constexpr host::Vector kFixedMarkerColour = {0.62, 0.62, 0.66};
constexpr host::Vector kTextColour = {1, 1, 1};
constexpr host::Vector kTextShadowColour = {0, 0, 0};
constexpr double kOuterTickLength = 4;
constexpr double kMarkerOverhang = 5;

// A line across the axis.
void DrawGaugeTick(host::BaseDraw& view, const TrGaugeCache& gauge, double position, double from,
                   double to) {
  // InGaugeAxes converts both ways: here the points are in gauge axes and come out as screen
  // points.
  DrawSegment(view, InGaugeAxes(gauge, Point2{position, from}),
              InGaugeAxes(gauge, Point2{position, to}));
}

// The backdrop is nearly clear, so the shadow is what keeps the text readable on a lit wall.
void DrawText(host::BaseDraw& view, Point2 corner, const host::String& text) {
  // Cut to whole pixels before the shadow is offset, so text and shadow stay exactly one pixel
  // apart.
  const auto x = static_cast<std::int32_t>(corner.x);
  const auto y = static_cast<std::int32_t>(corner.y);
  view.SetPen(kTextShadowColour);
  view.DrawHUDText(x + 1, y + 1, text);
  view.SetPen(kTextColour);
  view.DrawHUDText(x, y, text);
}

void DrawScale(host::BaseDraw& view, const TrGaugeCache& gauge) {
  const ScreenBox bars = InGaugeAxes(gauge, gauge.bars);
  // The lower edge of a horizontal gauge, but the left edge of a vertical one, which is why the
  // outer ticks point in opposite directions.
  const double edge = gauge.horizontal ? bars.y1 : bars.y0;  // on the side of the labels
  const double tip = edge + (gauge.horizontal ? kOuterTickLength : -kOuterTickLength);
  // Holds the place of the last label drawn, not of the last tick, so a skipped label takes no
  // room from the next.
  std::optional<double> labelled;
  for (std::size_t i = 0; i < gauge.ticks.size(); ++i) {
    const double position = TrGaugeAxisPosition(gauge, gauge.ticks[i]);
    view.SetPen(kInnerTickColour);
    DrawGaugeTick(view, gauge, position, bars.y0, bars.y1);
    view.SetPen(kOuterTickColour);
    DrawGaugeTick(view, gauge, position, edge, tip);

    // Along the scale a label takes up its width if the gauge is horizontal, and its height if
    // vertical. A label 30 pixels wide needs 33 from the last one drawn; at 25 it is left out,
    // though its tick is there already.
    const double extent = gauge.horizontal ? gauge.tick_label_widths[i] : gauge.text_height;
    const double clearance = extent + (gauge.horizontal ? 3 : 2);
    if (labelled && std::abs(position - *labelled) < clearance) continue;
    labelled = position;
    DrawText(view, InGaugeAxes(gauge, Point2{position - extent / 2, gauge.label_line}),
             gauge.tick_labels[i]);
  }
  DrawText(view, {gauge.tr_label_x, gauge.tr_label_y}, kGaugeCaption);
}

// A fixed lens has no range to show, so it is a disc with a pin through it.
void DrawFixedLens(host::BaseDraw& view, const TrGaugeCache& gauge, Point2 centre,
                   const host::Vector& colour) {
  // The floor keeps the disc visible among thin bars: a thickness of 2 would give a radius of 4,
  // which becomes 5, while 10 gives 8.
  const double radius = std::max(gauge.thickness / 2 + 3, 5.0);
  DrawDisc(view, centre, radius, colour);
  // The pin is two pixels wide along the scale and stands out three beyond the disc on either
  // side.
  const Point2 half = InGaugeAxes(gauge, Point2{1, radius + 3});
  DrawFilledRect(view, {centre.x - half.x, centre.y - half.y, centre.x + half.x, centre.y + half.y},
                 colour);
}

void DrawBars(host::BaseDraw& view, const TrGaugeCache& gauge, std::int32_t mounted_lens) {
  const double highlight = PrefsPanelOpacity();
  for (const TrGaugeSlot& slot : gauge.slots) {
    const host::Vector colour = ToHostColour(ThrowRatioColourDimmed(
        slot.lens_id == mounted_lens, slot.fixed_ratio, slot.tr_min, slot.tr_max, highlight));
    if (slot.fixed_ratio) {
      DrawFixedLens(view, gauge, slot.box.Centre(), colour);
    } else {
      DrawFilledRect(view, slot.box, colour);
    }
  }
}

void DrawMarker(host::BaseDraw& view, const TrGaugeCache& gauge) {
  const ScreenBox bars = InGaugeAxes(gauge, gauge.bars);
  view.SetPen(gauge.editable ? kMarkerColour : kFixedMarkerColour);
  // An editable ratio gets two adjacent lines, which look like one thicker marker; a fixed one
  // gets a single line in a dimmer colour.
  for (int line = 0; line < (gauge.editable ? 2 : 1); ++line) {
    DrawGaugeTick(view, gauge, gauge.tr_pos + line, bars.y0 - kMarkerOverhang,
                  bars.y1 + kMarkerOverhang);
  }
}

}  // namespace

void DrawTrGauge(host::BaseDraw& view, const TrGaugeCache& gauge, std::int32_t mounted_lens) {
  view.SetMatrix_Screen();
  DrawPanelBackdrop(view, gauge.panel);
  DrawScale(view, gauge);
  DrawBars(view, gauge, mounted_lens);
  DrawMarker(view, gauge);
  DrawResizeGrip(view, {gauge.grip.x1, gauge.grip.y1});
}

}  // namespace kavel
