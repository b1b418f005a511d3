#include "engine/optics/lens_gaps.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/optics/input_floors.h"

namespace kavel {
namespace {

// Formula windows depend on the width, so the edge of a gap is re-evaluated up to this many times.
constexpr int kSnapPasses = 6;

// The side of a gap that a width is moved to: the upper end of the lens below, or the lower end of
// the lens above.
struct GapEdge {
  std::int32_t lens_id = 0;
  bool below = false;
  double ratio = 0;

  double DistanceTo(double tr) const { return std::abs(ratio - tr); }
};

// Returns the edge that borders the gap on one side of `tr`. Ties go to the selected lens.
std::optional<GapEdge> BorderingEdge(const std::vector<LensThrowWindow>& windows, bool below,
                                     double tr, std::int32_t selected_lens_id) {
  std::optional<GapEdge> best;
  for (const LensThrowWindow& window : windows) {
    const std::optional<RatioSpan> span = WindowPositiveRange(window);
    if (!span || !(below ? span->high < tr : span->low > tr)) continue;
    const GapEdge edge{window.lens_id, below, below ? span->high : span->low};
    // Compare the ratios directly: rounding in a subtraction could make distinct edges tie.
    const bool nearer = !best || (below ? edge.ratio > best->ratio : edge.ratio < best->ratio);
    if (nearer || (edge.ratio == best->ratio && edge.lens_id == selected_lens_id)) best = edge;
  }
  return best;
}

// Returns nullopt if a lens covers `tr`.
std::optional<GapEdge> ChooseGapEdge(const std::vector<LensThrowWindow>& windows, double tr,
                                     std::int32_t selected_lens_id) {
  if (CountLensesCovering(windows, tr) != 0) return std::nullopt;
  const std::optional<GapEdge> below = BorderingEdge(windows, true, tr, selected_lens_id);
  const std::optional<GapEdge> above = BorderingEdge(windows, false, tr, selected_lens_id);
  if (!below || !above) return below ? below : above;
  if (below->lens_id == selected_lens_id) return below;
  if (above->lens_id == selected_lens_id) return above;
  return above->DistanceTo(tr) < below->DistanceTo(tr) ? above : below;
}

// Returns a ratio just inside the lens's current window, or 0 if it has no window.
double RatioInsideEdge(const std::vector<LensThrowWindow>& windows, const GapEdge& edge) {
  const LensThrowWindow* window = FindLensWindow(windows, edge.lens_id);
  const std::optional<RatioSpan> span = window ? WindowPositiveRange(*window) : std::nullopt;
  if (!span) return 0;
  return edge.below ? span->high * 0.999999 : span->low * 1.000001;
}

// The smallest throw ratio gives the widest picture.
double WidthWithinRange(double width, const ThrowRatioRange& range, double throw_distance) {
  return std::max(std::min(width, throw_distance / range.tr_min), throw_distance / range.tr_max);
}

}  // namespace

ThrowRatioRange ThrowRatioRangeAt(const OpticsState& state, const OpticsPoint& point) {
  const bool from_catalogue = state.db_mode && state.has_db_data;
  return ResolveThrowRatioRange(
      from_catalogue ? LensWindowsAt(state, point) : std::vector<LensThrowWindow>(),
      {.active_lens_id = state.built_lens_id,
       .lens_locked = state.lens_locked,
       .use_formula_range = state.use_formula_range,
       .is_custom = !from_catalogue,
       .custom_tr_min = state.custom_tr_min,
       .custom_tr_max = state.custom_tr_max});
}

double SnapWidthOutOfLensGap(const OpticsState& state, const OpticsPoint& point,
                             double throw_distance) {
  const double shortest = ShortestLength(state.unit_scale);
  const bool chooses_lens = state.db_mode && state.has_db_data && !state.lens_locked;
  if (!chooses_lens || point.width <= shortest || throw_distance <= shortest) return point.width;

  std::vector<LensThrowWindow> windows = LensWindowsAt(state, point);
  const std::optional<GapEdge> edge =
      ChooseGapEdge(windows, throw_distance / point.width, state.selected_lens_id);
  if (!edge) return point.width;

  OpticsPoint at = point;
  for (int pass = 1;; ++pass) {
    const double ratio = RatioInsideEdge(windows, *edge);
    if (ratio <= kSmallestRatio) return point.width;
    const double previous = at.width;
    at.width = throw_distance / ratio;
    if (pass == kSnapPasses || std::abs(at.width - previous) <= previous * 1e-9) return at.width;
    windows = LensWindowsAt(state, at);
  }
}

double ClampWidthToLensRange(const OpticsState& state, const OpticsPoint& point,
                             double throw_distance) {
  if (point.width <= 0 || throw_distance <= ShortestLength(state.unit_scale)) return point.width;
  const ThrowRatioRange range = ThrowRatioRangeAt(state, point);
  if (!range.trusted) return point.width;
  OpticsPoint bounded = point;
  bounded.width = WidthWithinRange(point.width, range, throw_distance);
  // Formula ranges depend on the width, so clamp again using the range at the clamped width.
  const ThrowRatioRange there = ThrowRatioRangeAt(state, bounded);
  if (there.trusted) bounded.width = WidthWithinRange(point.width, there, throw_distance);
  return SnapWidthOutOfLensGap(state, bounded, throw_distance);
}

WidthRequestResult ApplyWidthRequest(const OpticsState& state, const OpticsInputs& inputs) {
  const double shortest = ShortestLength(state.unit_scale);
  const double request = std::max(inputs.requested_width, 0.0);
  const double distance =
      inputs.scene_distance > shortest
          ? inputs.scene_distance
          : NominalThrowDistance(inputs.width, inputs.throw_ratio, state.unit_scale);
  const double width =
      ClampWidthToLensRange(state, {inputs.mode, request, inputs.distance}, distance);
  if (!(width > shortest && distance > shortest)) return {};
  return {true, request, width, distance / width};
}

std::int32_t IsThrowWithinLensRange(const OpticsState& state, const OpticsPoint& point,
                                    double throw_ratio) {
  const RelationRow* relation = state.lens_locked ? BuiltLensRelation(state) : nullptr;
  if (!relation) return -1;
  OpticsPoint at = point;
  at.width = std::max(point.width, ShortestLength(state.unit_scale));
  // The lens has a relation, so the range is its own and trusted.
  const ThrowRatioRange range = ThrowRatioRangeAt(state, at);
  return range.tr_min * 0.9999 <= throw_ratio && throw_ratio <= range.tr_max * 1.0001 ? 1 : 0;
}

DistanceOptics OpticsAtDistance(const OpticsState& state, const OpticsInputs& inputs,
                                double target_distance) {
  const double shortest = ShortestLength(state.unit_scale);
  if (inputs.mode == kModeDistance || !(target_distance >= shortest)) return {};
  const bool requested = inputs.mode == kModeWidth && inputs.requested_width > shortest;
  const double start = std::max(requested ? inputs.requested_width : inputs.width, shortest);
  const double width =
      std::max(ClampWidthToLensRange(state, {inputs.mode, start, inputs.distance}, target_distance),
               shortest);

  DistanceOptics optics{.width = width,
                        .throw_ratio = target_distance / width,
                        .distance = target_distance,
                        .valid = true};
  if (!state.db_mode || !state.has_db_data) return optics;
  if (inputs.mode == kModeLux && state.lumens > 0) {
    const double loss = LensLossAt(state, optics.throw_ratio);
    optics.lux = LuxAtWidth(state, LumensAfterLoss(state.lumens, loss), width);
    optics.lux_set = true;
  }
  if (inputs.mode == kModePixel) {
    optics.pixel_mm = PixelSizeAtWidth(state, width);
    optics.pixel_set = true;
  }
  return optics;
}

}  // namespace kavel
