// The throw-ratio gauge: one bar for each lens on a logarithmic axis of throw ratios, and what
// dragging the ratio or picking a bar does. Pure functions; safe on any thread.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/optics/lens_windows.h"

namespace kavel {

struct GaugeWindowEntry {
  std::int32_t window_index = 0;  // in the list of windows that was given
  std::int32_t lens_id = 0;
  double tr_min = 0;
  double tr_max = 0;
  bool active = false;
};

struct GaugeWindowSet {
  double tr = 0;  // the ratio shown, at least 0.001
  std::vector<GaugeWindowEntry> entries;
  double axis_min = 0;  // the axis always holds `tr` and is never empty
  double axis_max = 0;
};

struct GaugeRequest {
  double tr = 0;
  std::int32_t active_lens_id = 0;
  bool lens_locked = false;        // shows the active lens alone
  bool use_formula_range = false;  // of a locked lens, in place of its commercial range
  std::int32_t max_entries = 24;   // 0 for no limit
  // The axis where no bars set one. With `custom_bounds` each end counts on its own.
  bool custom_bounds = false;
  double fallback_lo = 0;
  double fallback_hi = 0;
};

GaugeWindowSet CollectGaugeWindows(const std::vector<LensThrowWindow>& windows,
                                   const GaugeRequest& request);

// The indices of the windows as their bars are stacked; empty for fewer than two windows.
std::vector<std::int32_t> GaugeBarOrder(const std::vector<LensThrowWindow>& windows);

struct GaugeAxis {
  double min = 0;
  double max = 0;
  double length_px = 0;
};

// The ratio of the nearest fixed lens within `snap_px` that no other lens covers; else `tr`.
double SnapToFixedLensRatio(const std::vector<LensThrowWindow>& windows, double tr,
                            const GaugeAxis& axis, double snap_px);

// What picking a lens bar does.
struct GaugeRetarget {
  bool move_tr = false;
  double tr = 0;  // where to, when it moves
  bool switch_lens = false;
  bool is_auto_switch = false;
};

// Another lens, or the current one when it does not cover the ratio, moves the ratio to the middle
// of its window.
GaugeRetarget RetargetThrowRatioToLens(const LensThrowWindow& window, std::int32_t current_lens_id,
                                       double tr);

// Whether a new throw ratio is to be applied: one that differs, where the mode lets it be chosen.
bool ThrowRatioDiffers(CalcModeIndex mode, double new_tr, double current_tr);

enum GaugeSurface : std::int32_t { kViewportGauge = 0, kAttributeScale = 1 };
bool TrEditable(CalcModeIndex mode, GaugeSurface surface);

// How many lenses cover the ratio: 0 none, 1 one, 2 several.
std::int32_t CoverageState(std::int32_t cover_count);

// A projector without a count (-1) has its lens mounted.
bool LensMounted(bool lens_locked, std::int32_t cover_count);

}  // namespace kavel
