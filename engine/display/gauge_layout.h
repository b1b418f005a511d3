// Where the parts of the viewport's throw-ratio gauge lie: a panel with one bar for each lens along
// a logarithmic axis. Positions are pixels, with y growing downwards. Pure functions; thread-safe.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/screen_box.h"
#include "engine/display/text_measure.h"
#include "engine/optics/lens_windows.h"

namespace kavel {

// The bar of one lens.
struct TrGaugeSlot {
  std::int32_t lens_id = 0;
  double tr_min = 0;  // copied from the lens window
  double tr_max = 0;
  ScreenBox box;
  bool fixed_ratio = false;
};

struct TrGaugeCache {
  bool valid = false;       // complete; nothing is drawn otherwise
  bool horizontal = false;  // else the axis runs upwards
  bool editable = true;
  ScreenBox panel;
  ScreenBox bars;
  ScreenBox grip;  // resizes the panel
  double axis_min = 0;
  double axis_max = 0;
  double thickness = 4;  // of a zoom lens's bar
  double gap = 2;        // between bars
  double text_height = 13;
  double tr_pos = 0;      // of the current ratio along the axis
  double label_line = 0;  // of the tick labels, across the axis
  double tr_label_x = 0;  // of the caption
  double tr_label_y = 0;
  std::vector<TrGaugeSlot> slots;
  std::vector<LensThrowWindow> windows;
  std::vector<double> ticks;
  std::vector<std::string> tick_labels;
  std::vector<double> tick_label_widths;
};

inline constexpr const char* kGaugeCaption = "TR";

struct GaugeView {
  ScreenFrame frame;  // of the viewport
  double tr = 0;
  bool editable = true;
  RatioSpan custom_range;  // replaces the range of the lenses if it is positive and not empty
};

struct GaugeStyle {
  bool horizontal = false;
  double thickness = 4;
  double length = 0.9;             // as a fraction of the frame
  std::optional<Point2> position;  // of the panel, as fractions of the frame
  double text_height = 13;
  TextMeasure text_width = [](std::string_view text) { return 7.0 * std::ssize(text); };
};

// The result is not valid for fewer than two windows, without a range, or in a frame of less than
// 120 pixels.
TrGaugeCache LayoutTrGauge(const std::vector<LensThrowWindow>& windows, const GaugeView& view,
                           const GaugeStyle& style);

// The x of a ratio on a horizontal gauge, else its y. Not clamped to the axis.
double TrGaugeAxisPosition(const TrGaugeCache& gauge, double tr);

}  // namespace kavel
