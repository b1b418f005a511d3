// The throw-ratio gauge: one bar for each lens on a logarithmic axis of throw ratios, and what
// dragging the ratio or picking a bar does. Pure functions; thread-safe.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/optics/lens_windows.h"

namespace kavel {

struct GaugeWindowEntry {
  std::int32_t window_index = 0;  // index into the input windows
  std::int32_t lens_id = 0;
  double tr_min = 0;
  double tr_max = 0;
  bool active = false;
};

struct GaugeWindowSet {
  double tr = 0;  // the ratio shown, at least 0.001
  std::vector<GaugeWindowEntry> entries;
  double axis_min = 0;  // the axis always contains `tr` and is never empty
  double axis_max = 0;
};

struct GaugeRequest {
  double tr = 0;
  std::int32_t active_lens_id = 0;
  bool lens_locked = false;        // show only the active lens
  bool use_formula_range = false;  // for a locked lens, instead of its commercial range
  std::int32_t max_entries = 24;   // 0 for no limit
  // The axis to use when no bars define one. With `custom_bounds`, each end applies independently.
  bool custom_bounds = false;
  double fallback_lo = 0;
  double fallback_hi = 0;
};

GaugeWindowSet CollectGaugeWindows(const std::vector<LensThrowWindow>& windows,
                                   const GaugeRequest& request);

// Returns the window indices in the bars' stacking order; empty for fewer than two windows.
std::vector<std::int32_t> GaugeBarOrder(const std::vector<LensThrowWindow>& windows);

struct GaugeAxis {
  double min = 0;
  double max = 0;
  double length_px = 0;
};

// Snaps to the nearest fixed lens within `snap_px` whose ratio no other lens covers. Returns `tr`
// if there is none.
double SnapToFixedLensRatio(const std::vector<LensThrowWindow>& windows, double tr,
                            const GaugeAxis& axis, double snap_px);

// The effect of picking a lens bar.
struct GaugeRetarget {
  bool move_tr = false;
  double tr = 0;  // the new ratio, if move_tr is set
  bool switch_lens = false;
  bool is_auto_switch = false;
};

// Picking a different lens, or the current lens while it does not cover the ratio, moves the ratio
// to the middle of that lens's window.
GaugeRetarget RetargetThrowRatioToLens(const LensThrowWindow& window, std::int32_t current_lens_id,
                                       double tr);

// Returns true if the new throw ratio differs from the current one and the mode allows setting it.
bool ThrowRatioDiffers(CalcModeIndex mode, double new_tr, double current_tr);

enum GaugeSurface : std::int32_t { kViewportGauge = 0, kAttributeScale = 1 };
bool TrEditable(CalcModeIndex mode, GaugeSurface surface);

// Classifies the number of lenses that cover the ratio: 0 none, 1 one, 2 several.
std::int32_t CoverageState(std::int32_t cover_count);

// A count of -1 (not counted) is treated as mounted.
bool LensMounted(bool lens_locked, std::int32_t cover_count);

}  // namespace kavel
