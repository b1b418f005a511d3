/*
 * Turns lens throw windows into the bars and axis of a gauge, and turns drags and picks on it into
 * new ratios. The bars are collected first and the axis is fitted around them, so the fallback
 * bounds matter only when the bars give no usable range. Nothing is kept between calls. Window
 * indices in the results refer to the vector passed in, so they hold only while its order is
 * unchanged.
 */
#include "engine/optics/gauge.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace kavel {
namespace {

RatioSpan ShownSpan(const LensThrowWindow& window, const GaugeRequest& request) {
  // One positive commercial bound is enough to choose that range; with neither, even a locked lens
  // shows the window's own bounds.
  const bool has_commercial = window.commercial_min > 0 || window.commercial_max > 0;
  if (request.lens_locked && !request.use_formula_range && has_commercial) {
    return OrderedRatioSpan(window.commercial_min, window.commercial_max);
  }
  return {window.tr_min, window.tr_max};
}

RatioSpan FallbackAxis(const GaugeRequest& request, double tr) {
  if (request.custom_bounds) {
    // A missing bound is derived from the ratio: at ratio 2, a low of 0 and a high of 5 give 1 to
    // 5.
    const double low = request.fallback_lo > kSmallestRatio ? request.fallback_lo : tr / 2;
    return {low, request.fallback_hi > low ? request.fallback_hi : 2 * tr};
  }
  if (request.fallback_hi > request.fallback_lo) return {request.fallback_lo, request.fallback_hi};
  return {tr / 2, 2 * tr};
}

// Returns the range from the lowest to the highest bound of all bars; 0 if there are no bounds.
RatioSpan SpanOfBars(const std::vector<GaugeWindowEntry>& entries) {
  RatioSpan span;
  for (const GaugeWindowEntry& entry : entries) {
    // A low of 0 means not set yet. Bars without a lower bound are skipped here, as a logarithmic
    // axis cannot start at 0.
    if (entry.tr_min > 0) span.low = span.low > 0 ? std::min(span.low, entry.tr_min) : entry.tr_min;
    span.high = std::max(span.high, entry.tr_max);
  }
  return span;
}

// Returns each bar's sort key: its lower end, merged with any earlier end within 2 %.
std::vector<double> BarKeys(const std::vector<LensThrowWindow>& windows) {
  std::vector<double> keys;
  keys.reserve(windows.size());
  for (const LensThrowWindow& window : windows) {
    const double key = window.tr_min > 0 ? window.tr_min : window.tr_max;
    // Comparing with stored keys rather than raw ends stops chains: of 1.00, 1.015 and 1.03, the
    // second takes key 1.00, but the third is 3 % away from that and starts its own.
    const auto same = std::find_if(keys.begin(), keys.end(), [&](double earlier) {
      return std::max(std::abs(key), std::abs(earlier)) * kCoverTolerance >=
             std::abs(earlier - key);
    });
    keys.push_back(same == keys.end() ? key : *same);
  }
  return keys;
}

bool CoveredByAnother(const std::vector<LensThrowWindow>& windows, const LensThrowWindow& fixed,
                      double ratio) {
  return std::any_of(windows.begin(), windows.end(), [&](const LensThrowWindow& window) {
    // Identity is by address, so `fixed` must be an element of `windows`; a copy could count as
    // covered by its own original.
    return &window != &fixed && LensWindowCovers(window, ratio);
  });
}

}  // namespace

GaugeWindowSet CollectGaugeWindows(const std::vector<LensThrowWindow>& windows,
                                   const GaugeRequest& request) {
  GaugeWindowSet set;
  set.tr = std::max(request.tr, kSmallestRatio);
  const std::size_t most =
      request.max_entries > 0 ? static_cast<std::size_t>(request.max_entries) : windows.size();
  // The limit counts the bars kept, not the windows examined, so skipped windows do not use it up.
  for (std::size_t i = 0; i < windows.size() && set.entries.size() < most; ++i) {
    const LensThrowWindow& window = windows[i];
    const bool active = window.lens_id == request.active_lens_id;
    if (!WindowPositiveRange(window) || (request.lens_locked && !active)) continue;
    const RatioSpan span = ShownSpan(window, request);
    set.entries.push_back(
        {static_cast<std::int32_t>(i), window.lens_id, span.low, span.high, active});
  }
  RatioSpan axis = SpanOfBars(set.entries);
  if (!(axis.low > 0 && axis.high > axis.low)) axis = FallbackAxis(request, set.tr);
  // The axis stretches to hold a ratio outside the bars: bars from 1.2 to 1.8 with ratio 2.5 give
  // 1.2 to 2.5.
  set.axis_min = std::min(set.tr, axis.low);
  set.axis_max = std::max(set.tr, axis.high);
  if (!(set.axis_min < set.axis_max)) set.axis_max = set.axis_min * 1.01 + 0.0001;
  return set;
}

std::vector<std::int32_t> GaugeBarOrder(const std::vector<LensThrowWindow>& windows) {
  if (windows.size() < 2) return {};
  // Near-equal lower ends are merged before sorting because a comparison with a tolerance is not
  // transitive, which std::stable_sort requires. Bars with the same key then go by fit, upper end
  // and finally index, which leaves no ties.
  const std::vector<double> keys = BarKeys(windows);
  const auto rank = [&](std::int32_t i) {
    return std::tuple(keys[i], windows[i].fit, windows[i].tr_max, i);
  };
  std::vector<std::int32_t> order(windows.size());
  for (std::size_t i = 0; i < order.size(); ++i) order[i] = static_cast<std::int32_t>(i);
  std::stable_sort(order.begin(), order.end(),
                   [&](std::int32_t a, std::int32_t b) { return rank(a) < rank(b); });
  return order;
}

double SnapToFixedLensRatio(const std::vector<LensThrowWindow>& windows, double tr,
                            const GaugeAxis& axis, double snap_px) {
  if (tr <= 0 || axis.min <= 0 || axis.max <= 0 || axis.length_px <= 0 || snap_px <= 0) return tr;
  const double log_length = std::abs(std::log(axis.max) - std::log(axis.min));
  if (log_length == 0) return tr;
  // `nearest` starts as the snap limit and shrinks with each match, so one comparison checks both;
  // at equal distance the later window wins.
  double snapped = tr, nearest = snap_px;
  for (const LensThrowWindow& window : windows) {
    if (!IsPointWindow(window)) continue;
    const double ratio = WindowPositiveRange(window)->low;
    // Distance is in pixels along the logarithmic axis: with 1 to 4 over 200 px, ratio 1.95 lies
    // about 3.7 px from a lens fixed at 2.
    const double distance =
        std::abs(std::log(tr) - std::log(ratio)) * (axis.length_px / log_length);
    if (distance > nearest || CoveredByAnother(windows, window, ratio)) continue;
    snapped = ratio;
    nearest = distance;
  }
  return snapped;
}

GaugeRetarget RetargetThrowRatioToLens(const LensThrowWindow& window, std::int32_t current_lens_id,
                                       double tr) {
  if (window.lens_id <= 0) return {};
  const bool another = window.lens_id != current_lens_id;
  if (!another && LensWindowCovers(window, std::max(tr, kSmallestRatio))) return {};
  // Both switch flags are set only for a different lens; recentring the current one just moves the
  // ratio.
  return {true, LensWindowMidTr(window.tr_min, window.tr_max), another, another};
}

bool ThrowRatioDiffers(CalcModeIndex mode, double new_tr, double current_tr) {
  // Pixel and lux modes reject any new ratio. The 1e-9 threshold keeps rounding noise from
  // counting as an edit.
  const bool free = mode == kModeWidth || mode == kModeDistance;
  return free && new_tr > kSmallestRatio && std::abs(new_tr - current_tr) >= 1e-9;
}

bool TrEditable(CalcModeIndex mode, GaugeSurface surface) {
  return mode == kModeDistance || (mode == kModeWidth && surface == kViewportGauge);
}

std::int32_t CoverageState(std::int32_t cover_count) {
  // A count of -1 becomes 0 here, although LensMounted treats it as mounted.
  return std::clamp(cover_count, 0, 2);
}

bool LensMounted(bool lens_locked, std::int32_t cover_count) {
  return lens_locked || cover_count != 0;
}

}  // namespace kavel
