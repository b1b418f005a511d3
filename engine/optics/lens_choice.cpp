/*
 * Picks the throw-ratio range that applies to a projector, and rates a given ratio by lens
 * coverage and light loss. A custom projector's range comes first, then a locked lens, then the
 * envelope of all windows, and last the active lens alone. The count from CountLensesCovering is
 * meant for StatusFromCoverCount, and both must agree that -1 means there was nothing to count.
 */
#include "engine/optics/lens_choice.h"

#include <algorithm>
#include <limits>

namespace kavel {
namespace {

ThrowRatioRange Trusted(RatioSpan span) {
  return {span.low, span.high, true};
}

ThrowRatioRange CustomRange(const LensUse& use) {
  // Both bounds must be usable; a single one is ignored and the default range returned.
  const bool given = use.custom_tr_min > kSmallestRatio && use.custom_tr_max > kSmallestRatio;
  if (!given) return {};
  return Trusted(OrderedRatioSpan(use.custom_tr_min, use.custom_tr_max));
}

RatioSpan CommercialSpan(const LensThrowWindow& window) {
  return OrderedRatioSpan(window.commercial_min, window.commercial_max);
}

ThrowRatioRange LockedLensRange(const LensThrowWindow& window, bool use_formula_range) {
  RatioSpan span = CommercialSpan(window);
  if (use_formula_range && window.has_formulas) {
    // Each formula bound replaces its commercial one separately: 1.2 to 1.8 with only a formula
    // maximum of 1.7 gives 1.2 to 1.7. Mixed ends can cross, hence the ordering afterwards.
    if (window.formula_min > 0) span.low = window.formula_min;
    if (window.formula_max > 0) span.high = window.formula_max;
  }
  return Trusted(OrderedRatioSpan(span.low, span.high));
}

}  // namespace

std::optional<RatioSpan> ThrowRatioEnvelope(const std::vector<LensThrowWindow>& windows) {
  // If no window has a positive lower bound, `low` stays infinite and the check below returns
  // nullopt.
  RatioSpan span{std::numeric_limits<double>::infinity(), 0};
  for (const LensThrowWindow& window : windows) {
    if (window.tr_min > 0) span.low = std::min(span.low, window.tr_min);
    span.high = std::max(span.high, window.tr_max);
  }
  if (span.high <= 0 || span.low > span.high) return std::nullopt;
  return span;
}

ThrowRatioRange ResolveThrowRatioRange(const std::vector<LensThrowWindow>& windows,
                                       const LensUse& use) {
  if (use.is_custom) return CustomRange(use);
  const LensThrowWindow* active = FindLensWindow(windows, use.active_lens_id);
  if (use.lens_locked) {
    // A locked lens that is not among the windows falls back to the custom bounds, not to the
    // envelope of other lenses.
    return active ? LockedLensRange(*active, use.use_formula_range) : CustomRange(use);
  }
  if (const std::optional<RatioSpan> all = ThrowRatioEnvelope(windows)) {
    return Trusted(OrderedRatioSpan(all->low, all->high));
  }
  return active ? Trusted(CommercialSpan(*active)) : ThrowRatioRange{};
}

std::int32_t CountLensesCovering(const std::vector<LensThrowWindow>& windows, double tr) {
  if (windows.empty()) return -1;
  return static_cast<std::int32_t>(
      std::count_if(windows.begin(), windows.end(),
                    [&](const LensThrowWindow& window) { return LensWindowCovers(window, tr); }));
}

OpticsStatus StatusFromCoverCount(std::int32_t cover_count, bool is_custom, bool has_projector) {
  if (is_custom) return kFeasible;
  if (!has_projector) return kUnknown;
  // Only an exact 0 is out of range; -1 counts as feasible.
  return cover_count == 0 ? kOutOfRange : kFeasible;
}

LensLightLoss LensLightLossPercent(const LensLossFigures& figures, double tr) {
  const double wide = figures.loss_w, tele = figures.loss_t;
  // A negative figure rules out interpolation, so the larger one is used, but at least 0: -1 and
  // 12 give 12.
  if (wide < 0 || tele < 0) return {true, std::max({wide, tele, 0.0})};
  const RatioSpan span = OrderedRatioSpan(figures.commercial_min, figures.commercial_max);
  // Returning here for an empty span also keeps the interpolation from dividing by zero.
  if (span.high <= span.low || tr <= span.low) return {false, wide};
  if (tr >= span.high) return {false, tele};
  // Linear between the ends: losses of 10 and 20 over ratios 1 to 2 give 15 at 1.5.
  return {false, wide + (tele - wide) * (tr - span.low) / (span.high - span.low)};
}

double LumensAfterLoss(double lumens, double loss_percent) {
  // Clamping the loss keeps the result from going negative or exceeding the input flux.
  return std::max(lumens, 0.0) * (1 - std::clamp(loss_percent, 0.0, 100.0) / 100);
}

}  // namespace kavel
