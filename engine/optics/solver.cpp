/*
 * Solves in one pass through members that later steps read, so the order in Solve matters: the
 * inputs are filled in, the mode picks a wanted width, that width is bounded, and the lens range
 * is looked up at the bounded width. Ratio and distance are then settled against each other. The
 * Report methods change no member; they copy the settled values into the solution and derive the
 * rest from them. A solver object serves a single call, because it refers to its inputs instead of
 * owning them.
 */
#include "engine/optics/solver.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/math/counts.h"
#include "engine/optics/formula.h"
#include "engine/optics/lens_choice.h"
#include "engine/optics/lens_gaps.h"

namespace kavel {
namespace {

// Applies the upper limit first, so `low` wins if the limits cross. std::clamp would be undefined
// there.
double Within(double value, double low, double high) {
  return std::max(std::min(value, high), low);
}

// Treats infinity and NaN as unset. They would otherwise spread to every result and end up stored
// on the object.
OpticsInputs WithFiniteFigures(OpticsInputs inputs) {
  for (double* figure : {&inputs.width, &inputs.requested_width, &inputs.distance, &inputs.pixel_mm,
                         &inputs.lux, &inputs.throw_ratio, &inputs.scene_distance}) {
    // Zero works as "unset" because the later checks are `> 0` tests or lower limits.
    if (!std::isfinite(*figure)) *figure = 0;
  }
  return inputs;
}

class OpticsSolver {
 public:
  OpticsSolver(const OpticsState& state, const OpticsInputs& inputs)
      : state_(state),
        inputs_(inputs),
        by_distance_(inputs.mode == kModeDistance),
        has_scene_distance_(inputs.scene_distance > ShortestLength(state.unit_scale)),
        // While a handle is dragged the ratio follows it, even outside the lens's range.
        held_(inputs.target_drag && !by_distance_),
        chooses_lens_(state.db_mode && !state.lens_locked && state.id_projector > 0) {}

  OpticsSolution Solve() {
    TakeInputs();
    // Needs distance_ from TakeInputs, and must come before WantedWidth, which divides by ratio_
    // in distance mode.
    if (by_distance_) TakeRatioFromDistanceFormulas();
    wanted_width_ = WantedWidth();
    width_ = BoundedWidth();
    range_ = ThrowRatioRangeAt(state_, At(width_));
    if (!held_) KeepRatioWithinLenses();
    SettleDistance();

    OpticsSolution solution;
    ReportImage(solution);
    ReportRequests(solution);
    ReportLenses(solution);
    ReportLight(solution);
    return solution;
  }

 private:
  // Uses the distance as it was input, not distance_, so lookups do not depend on how far the
  // solve has got.
  OpticsPoint At(double width) const { return {inputs_.mode, width, inputs_.distance}; }

  // Widths, and distances derived from them, are at least 0.1 mm.
  double RaisedToFloor(double length) const {
    return std::max(length, SceneLength(1e-4, state_.unit_scale));
  }

  // The order matters: a missing distance is derived from the ratio and width just set. With no
  // inputs and no lens relation, the ratio is 1 and both width and distance are 5 cm.
  void TakeInputs() {
    ratio_ = inputs_.throw_ratio > 0 ? inputs_.throw_ratio : DefaultRatio();
    width_ = inputs_.width > 0 ? inputs_.width : SceneLength(0.05, state_.unit_scale);
    distance_ = inputs_.distance > 0 ? inputs_.distance : ratio_ * width_;
    pixel_request_ = std::max(inputs_.pixel_mm, 0.001);
    lux_request_ = std::max(inputs_.lux, 0.1);
  }

  // Takes the low end of the commercial range, which gives the widest image for a given distance.
  double DefaultRatio() const {
    const RelationRow* relation = BuiltLensRelation(state_);
    if (!relation) return 1;
    return OrderedRatioSpan(relation->CommercialRatioMin, relation->CommercialRatioMax).low;
  }

  // Two formulas bound the ratio; a single one fixes it.
  void TakeRatioFromDistanceFormulas() {
    const RelationRow* relation = state_.use_formula_range ? BuiltLensRelation(state_) : nullptr;
    if (!relation) return;
    // The matrix sizes are raised to at least 1, and the distance is converted from scene units to
    // metres.
    const FormulaValues values{std::max(state_.matrix_h, 1), std::max(state_.matrix_v, 1), 0,
                               distance_ / SceneLength(1, state_.unit_scale)};
    const double wide = LensFormulaRatio(relation->FormulaRatioLWL, values);
    const double tele = LensFormulaRatio(relation->FormulaRatioLTL, values);
    if (wide > 0 && tele > 0) {
      // The two results may come in either order, hence the min and max. With 1.2 and 1.8, a ratio
      // of 2 becomes 1.8 and a ratio of 1.5 stays.
      ratio_ = Within(ratio_, std::min(wide, tele), std::max(wide, tele));
    } else if (wide > 0 || tele > 0) {
      // The larger value is the positive one: 1.2 and 0 give 1.2.
      ratio_ = std::max(wide, tele);
    }
  }

  double WantedWidth() const {
    switch (inputs_.mode) {
      case kModeWidth:
        return inputs_.requested_width > ShortestLength(state_.unit_scale) ? inputs_.requested_width
                                                                           : width_;
      case kModeDistance:
        // A distance of 6 at ratio 1.5 gives a width of 4.
        return RaisedToFloor(distance_ / ratio_);
      case kModePixel:
        return RaisedToFloor(WidthForPixelSize(state_, pixel_request_));
      case kModeLux:
        // Without lumens no width can follow from the illuminance, so the current width stays.
        return state_.lumens > 0 ? WidthForRequestedLux() : width_;
      default:
        return width_;
    }
  }

  // Iterates, because the lens loss depends on the throw ratio and hence on the width being sought.
  double WidthForRequestedLux() const {
    constexpr int kPasses = 8;
    const double tolerance = SceneLength(1e-6, state_.unit_scale);
    const auto width_with = [this](double lumens) {
      return RaisedToFloor(WidthForLux(state_, lumens, lux_request_));
    };
    // Starts as if the lens lost no light. The floor in width_with also keeps the division by
    // `width` below valid.
    double width = width_with(state_.lumens);
    for (int pass = 0; pass < kPasses; ++pass) {
      // With a scene distance, each new width changes the ratio and so the loss. Otherwise the
      // ratio is constant, the second pass repeats the first width and the loop ends.
      const double ratio = has_scene_distance_ ? inputs_.scene_distance / width : ratio_;
      const double previous = width;
      width = width_with(LumensAfterLoss(state_.lumens, LensLossAt(state_, ratio)));
      if (std::abs(width - previous) < tolerance) break;
    }
    return width;
  }

  // Only a fixed scene distance limits the width here. Without one, the distance is derived from
  // the width later, and in distance mode the width is derived again from the distance.
  double BoundedWidth() const {
    if (by_distance_ || !has_scene_distance_) return RaisedToFloor(wanted_width_);
    return RaisedToFloor(ClampWidthToLensRange(state_, At(wanted_width_), inputs_.scene_distance));
  }

  // An unknown range is [1, 1] and applies too.
  void KeepRatioWithinLenses() {
    // The selected lens is applied after the overall range and so has the last word. A ratio of
    // 2.5 becomes 2 in a range of 0.8 to 2, then 1.5 for a selected lens of 1.2 to 1.5.
    ratio_ = Within(ratio_, range_.tr_min, range_.tr_max);
    if (!chooses_lens_) return;
    const std::vector<LensThrowWindow> windows = LensWindowsAt(state_, At(width_));
    const LensThrowWindow* selected = FindLensWindow(windows, state_.selected_lens_id);
    const std::optional<RatioSpan> span = selected ? WindowPositiveRange(*selected) : std::nullopt;
    if (span) ratio_ = Within(ratio_, span->low, span->high);
  }

  // A measured distance wins over width * ratio. Outside distance mode the ratio then follows it.
  void SettleDistance() {
    // The ratio may have been clamped since WantedWidth used it. At distance 6, a ratio raised
    // from 1.5 to 2 narrows the image from 4 to 3.
    if (by_distance_) width_ = RaisedToFloor(distance_ / ratio_);
    if (has_scene_distance_) {
      distance_ = inputs_.scene_distance;
      if (!by_distance_) ratio_ = std::max(distance_ / width_, kSmallestRatio);
    } else {
      distance_ = RaisedToFloor(width_ * ratio_);
    }
  }

  void ReportImage(OpticsSolution& solution) const {
    solution.width = width_;
    solution.distance = distance_;
    solution.throw_ratio = ratio_;
    solution.pixel_mm = PixelSizeAtWidth(state_, width_);
    solution.height = width_ * PictureAspect(state_);
    solution.display_h = CountProduct(state_.pixel_scale, state_.matrix_h);
    solution.display_v = CountProduct(state_.pixel_scale, state_.matrix_v);
    solution.tr_min = range_.tr_min;
    solution.tr_max = range_.tr_max;
    solution.tr_range_trusted = range_.trusted;
    solution.min_distance = width_ * range_.tr_min;
    solution.max_distance = width_ * range_.tr_max;
  }

  void ReportRequests(OpticsSolution& solution) const {
    solution.pixel_request_mm = pixel_request_;
    solution.lux_request = lux_request_;
    // In distance mode wanted_width_ predates the clamping of the ratio, so the settled width is
    // reported instead.
    const double wanted = by_distance_ ? width_ : wanted_width_;
    solution.wanted_width = wanted;
    solution.needed_distance = distance_;
    if (wanted > ShortestLength(state_.unit_scale)) {
      // Looks the range up again, because range_ belongs to the bounded width, not the wanted one.
      const ThrowRatioRange range = ThrowRatioRangeAt(state_, At(wanted));
      if (range.trusted) {
        // For a wanted width of 4 and a range of 1.5 to 2, the distance must lie in 6 to 8, so 5
        // becomes 6.
        solution.needed_distance = Within(distance_, wanted * range.tr_min, wanted * range.tr_max);
      }
    }
    solution.store_sw_request = !held_;
    // While a handle is dragged, requested_width keeps its default of 0, so callers must check
    // store_sw_request before using it.
    if (!held_) solution.requested_width = wanted;
  }

  void ReportLenses(OpticsSolution& solution) const {
    solution.windows = LensWindowsAt(state_, At(width_));
    if (const auto* selected = FindLensWindow(solution.windows, state_.selected_lens_id)) {
      // The index is a pointer difference, so the search must run on solution.windows itself and
      // not on a copy.
      solution.selected_window = static_cast<std::int32_t>(selected - solution.windows.data());
    }
    if (chooses_lens_) solution.lens_count = CountLensesCovering(solution.windows, ratio_);
    // When lenses are not counted, lens_count stays -1 and the status rests on the previous count.
    solution.status = StatusFromCoverCount(
        solution.lens_count >= 0 ? solution.lens_count : inputs_.previous_lens_count,
        !state_.db_mode, state_.id_projector > 0);
  }

  void ReportLight(OpticsSolution& solution) const {
    solution.lens_loss_percent = LensLossAt(state_, ratio_);
    solution.lumens_out = LumensAfterLoss(state_.lumens, solution.lens_loss_percent);
    // Without lumens there is nothing to compute, so the requested illuminance is reported back.
    solution.lux =
        state_.lumens > 0 ? LuxAtWidth(state_, solution.lumens_out, width_) : lux_request_;
  }

  const OpticsState& state_;
  const OpticsInputs& inputs_;
  // Must stay declared before held_, whose initialiser reads it; members are initialised in
  // declaration order.
  const bool by_distance_;
  const bool has_scene_distance_;
  const bool held_;
  const bool chooses_lens_;

  double pixel_request_ = 0;
  double lux_request_ = 0;
  double wanted_width_ = 0;
  double width_ = 0;
  double distance_ = 0;
  double ratio_ = 0;
  ThrowRatioRange range_;
};

}  // namespace

OpticsSolution SolveOptics(const OpticsState& state, const OpticsInputs& inputs) {
  // The cleaned inputs are a temporary that the solver holds by reference. It lives until the end
  // of this expression, so Solve must be called within it.
  return OpticsSolver(state, WithFiniteFigures(inputs)).Solve();
}

}  // namespace kavel
