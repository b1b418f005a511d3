/*
 * Computes where everything in the throw ratio gauge is drawn: the panel, one bar per lens, the
 * tick labels and the marker of the current ratio. The steps build on each other in the shared
 * cache: the axis range yields the ticks, their label widths and the bars' thicknesses yield the
 * panel's size, and the placed panel fixes the area in which ratios become positions. The gauge is
 * marked valid only at the end, once at least one bar has been placed.
 */
#include "engine/display/gauge_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/display/numbers.h"
#include "engine/display/scale_ticks.h"
#include "engine/optics/gauge.h"
#include "engine/optics/lens_choice.h"

namespace kavel {
namespace {

constexpr double kSmallestFrame = 120;
constexpr double kShortestAxis = 60;
constexpr double kShortestBar = 3;
constexpr double kGripSize = 9;
constexpr double kPanelPadding = 3;
constexpr double kUsualMargin = 12;  // between the panel and the frame
constexpr double kLeastMargin = 2;

// What the panel must hold.
struct Content {
  double axis_length = 0;
  double bars_thickness = 0;
  double caption_width = 0;
  double widest_label = 0;  // the caption included
};

// A fixed lens needs room for its round marker.
double BarThickness(const TrGaugeCache& gauge, const LensThrowWindow& window) {
  if (!IsPointWindow(window)) return gauge.thickness;
  // With a thickness of 10 this is 2 * (8 + 3) = 22. Up to a thickness of 4 the inner radius stays
  // at 5, which gives 16.
  return 2 * (std::max(0.5 * gauge.thickness + 3, 5.0) + 3);
}

// Ticks, labels and widths are parallel lists, so one index must refer to the same tick in all
// three.
void LabelTicks(TrGaugeCache& gauge, const GaugeStyle& style) {
  gauge.text_height = std::max(style.text_height, 10.0);
  gauge.ticks = LogAxisTicks(gauge.axis_min, gauge.axis_max);
  for (const double tick : gauge.ticks) {
    gauge.tick_labels.push_back(FormatThrowRatio(tick));
    gauge.tick_label_widths.push_back(style.text_width(gauge.tick_labels.back()));
  }
}

Content MeasureContent(const TrGaugeCache& gauge, Point2 frame_size, const GaugeStyle& style) {
  const double room = gauge.horizontal ? frame_size.x : frame_size.y;
  // The axis takes the styled share of the frame but leaves 30 for the rest of the panel, and is
  // never shorter than 60. The thickness starts at minus one gap because the loop adds a gap after
  // each bar: two bars of 10 with a gap of 2 give -2 + 12 + 12 = 22.
  Content content{.axis_length = std::max(kShortestAxis, std::min(room * style.length, room - 30)),
                  .bars_thickness = -gauge.gap,
                  .caption_width = style.text_width(kGaugeCaption)};
  for (const LensThrowWindow& window : gauge.windows) {
    content.bars_thickness += BarThickness(gauge, window) + gauge.gap;
  }
  content.widest_label = content.caption_width;
  for (const double width : gauge.tick_label_widths) {
    content.widest_label = std::max(content.widest_label, width);
  }
  return content;
}

// Centred at the bottom or at the right unless the user moved it, and kept inside the frame.
ScreenBox PlacePanel(Point2 size, const ScreenFrame& frame, const GaugeStyle& style) {
  const Point2 room = frame.Size();
  Point2 corner = {frame.left + (room.x - size.x) / 2, frame.top + (room.y - size.y) / 2};
  if (style.position) {
    // The user's position is a share of the frame and places the panel's top left corner: 0.5 and
    // 0.25 in a frame of 800 by 600 put it 400 from the left and 150 from the top.
    corner = {frame.left + style.position->x * room.x, frame.top + style.position->y * room.y};
  } else if (style.horizontal) {
    corner.y = frame.bottom - kUsualMargin - size.y;
  } else {
    corner.x = frame.right - kUsualMargin - size.x;
  }
  const auto inside = [](double position, double first, double last) {
    // The lower limit is applied last, so a panel that is too large for the frame keeps its top
    // left corner inside and overflows at the right or bottom. std::clamp would not allow limits
    // that cross in this way.
    return std::max(std::min(position, last - kLeastMargin), first + kLeastMargin);
  };
  const double x = inside(corner.x, frame.left, frame.right - size.x);
  const double y = inside(corner.y, frame.top, frame.bottom - size.y);
  return {x, y, x + size.x, y + size.y};
}

void LayOutHorizontally(TrGaugeCache& gauge, const Content& content, const ScreenFrame& frame,
                        const GaugeStyle& style) {
  // The 18 is the padding of 3 on both sides plus the 12 between caption and axis. The 16 is the
  // same padding plus the 10 between bars and tick labels. These sums must change together with
  // the offsets below.
  gauge.panel = PlacePanel({content.axis_length + content.caption_width + 18,
                            content.bars_thickness + gauge.text_height + 16},
                           frame, style);
  const double x = gauge.panel.x0 + kPanelPadding;
  const double y = gauge.panel.y0 + kPanelPadding;
  const double start = x + content.caption_width + 12;
  gauge.bars = {start, y, start + content.axis_length, y + content.bars_thickness};
  gauge.label_line = gauge.bars.y1 + 10;
  gauge.tr_label_x = x;
  gauge.tr_label_y =
      std::max(y + (content.bars_thickness - gauge.text_height) / 2, gauge.panel.y0 + 1);
}

void LayOutVertically(TrGaugeCache& gauge, const Content& content, const ScreenFrame& frame,
                      const GaugeStyle& style) {
  // Here the 16 is twice the padding plus the 10 between labels and bars, and the 12 is twice the
  // padding plus the 6 below the caption.
  gauge.panel = PlacePanel({content.bars_thickness + content.widest_label + 16,
                            content.axis_length + gauge.text_height + 12},
                           frame, style);
  const double x = gauge.panel.x0 + kPanelPadding;
  const double y = gauge.panel.y0 + kPanelPadding;
  const double left = x + content.widest_label + 10;
  const double top = y + gauge.text_height + 6;
  gauge.bars = {left, top, left + content.bars_thickness, top + content.axis_length};
  gauge.label_line = gauge.tr_label_x = x;
  gauge.tr_label_y = y;
}

ScreenBox BarBox(const TrGaugeCache& gauge, RatioSpan span, double offset, double thickness) {
  const double a = TrGaugeAxisPosition(gauge, span.low);
  const double b = TrGaugeAxisPosition(gauge, span.high);
  // A fixed lens has no length on the axis, and a narrow zoom hardly any, so a short bar is
  // widened around its centre: 100 to 101 becomes 99 to 102. On a vertical axis the higher ratio
  // has the smaller coordinate, hence min and max in the other case.
  const bool too_short = std::abs(b - a) < kShortestBar;
  const double from = too_short ? (a + b) / 2 - kShortestBar / 2 : std::min(a, b);
  const double to = too_short ? (a + b) / 2 + kShortestBar / 2 : std::max(a, b);
  const double side = offset + (gauge.horizontal ? gauge.bars.y0 : gauge.bars.x0);
  if (gauge.horizontal) return {from, side, to, side + thickness};
  return {side, from, side + thickness, to};
}

// A window without a range has no bar, but keeps its place.
void PlaceBars(TrGaugeCache& gauge) {
  double offset = 0;
  for (const std::int32_t index : GaugeBarOrder(gauge.windows)) {
    const LensThrowWindow& window = gauge.windows[static_cast<std::size_t>(index)];
    const double thickness = BarThickness(gauge, window);
    // There can be fewer slots than windows and their order differs, so match them by lens id and
    // not by index.
    if (const std::optional<RatioSpan> span = WindowPositiveRange(window)) {
      gauge.slots.push_back({window.lens_id, window.tr_min, window.tr_max,
                             BarBox(gauge, *span, offset, thickness), IsPointWindow(window)});
    }
    offset += thickness + gauge.gap;
  }
}

// A ratio beyond the axis is held at its nearer end, so the marker does not leave the bar area.
double PositionOnAxis(const TrGaugeCache& gauge, double tr) {
  const double position = TrGaugeAxisPosition(gauge, tr);
  return gauge.horizontal ? std::clamp(position, gauge.bars.x0, gauge.bars.x1)
                          : std::clamp(position, gauge.bars.y0, gauge.bars.y1);
}

}  // namespace

TrGaugeCache LayoutTrGauge(const std::vector<LensThrowWindow>& windows, const GaugeView& view,
                           const GaugeStyle& style) {
  TrGaugeCache gauge{.editable = view.editable};
  if (windows.size() < 2) return gauge;
  gauge.windows = windows;
  const auto usable = [](RatioSpan range) { return range.low > 0 && range.high > range.low; };
  // A custom range counts only if it is positive and not empty; otherwise the range that the
  // lenses cover together is used. The result is tested again below, because a logarithmic axis
  // cannot be built on a fallback without such a range.
  const RatioSpan range = usable(view.custom_range)
                              ? view.custom_range
                              : ThrowRatioEnvelope(windows).value_or(RatioSpan());
  const Point2 frame_size = view.frame.Size();
  if (!usable(range) || std::min(frame_size.x, frame_size.y) < kSmallestFrame) return gauge;

  gauge.axis_min = range.low;
  gauge.axis_max = range.high;
  gauge.horizontal = style.horizontal;
  // Thickness and gap must be set before the content is measured, since both the measuring and the
  // placing of bars read them.
  gauge.thickness = std::max(style.thickness, 2.0);
  gauge.gap = gauge.thickness >= 6 ? 2 : 1;
  LabelTicks(gauge, style);
  const Content content = MeasureContent(gauge, frame_size, style);
  (gauge.horizontal ? LayOutHorizontally : LayOutVertically)(gauge, content, view.frame, style);
  const ScreenBox& panel = gauge.panel;
  gauge.grip = {panel.x1 - kGripSize, panel.y1 - kGripSize, panel.x1, panel.y1};
  PlaceBars(gauge);
  gauge.valid = !gauge.slots.empty();
  if (gauge.valid) gauge.tr_pos = PositionOnAxis(gauge, view.tr);
  return gauge;
}

// Equal factors take equal distances: on an axis from 0.5 to 2, a ratio of 1 lies exactly in the
// middle. Ratios outside the axis give positions outside the bar area, and callers that need a
// limit apply it themselves. The floor of 1e-6 keeps the logarithm finite for zero or negative
// ratios, and an axis without length puts everything at its low end.
double TrGaugeAxisPosition(const TrGaugeCache& gauge, double tr) {
  const auto log = [](double ratio) { return std::log(std::fmax(ratio, 1e-6)); };
  const double span = log(gauge.axis_max) - log(gauge.axis_min);
  const double share = span > 0 ? (log(tr) - log(gauge.axis_min)) / span : 0;
  const ScreenBox& bars = gauge.bars;
  // Screen coordinates grow downwards, so the vertical axis starts at the bottom edge and higher
  // ratios lie further up.
  return gauge.horizontal ? bars.x0 + share * (bars.x1 - bars.x0)
                          : bars.y1 + share * (bars.y0 - bars.y1);
}

}  // namespace kavel
