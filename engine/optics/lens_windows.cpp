/*
 * Turns the relations between a projector and its lenses into throw-ratio windows and answers
 * questions about them. Both collecting functions narrow the relations to one projector, one from
 * a plain list and one through the database, and then share the same ranking and evaluation. Each
 * bound comes from a formula if that gives a positive value and from the commercial ratio
 * otherwise, so a window can change with the width or distance. The range and cover tests read
 * only the finished bounds.
 */
#include "engine/optics/lens_windows.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/optics/formula.h"

namespace kavel {
namespace {

constexpr double kLeastFormulaLength = 0.001;  // metres; formulas apply only above this
// Bounds no further apart than this count as one ratio, so a rounding difference does not turn a
// fixed lens into a zoom.
constexpr double kPointWidth = 1e-9;

// `relations` must be in table order.
std::vector<LensThrowWindow> WindowsByRank(std::vector<const RelationRow*> relations,
                                           const ThrowSituation& situation) {
  // Within a rank, the default lens comes first, then the smaller commercial minimum: a default
  // lens at 1.5 precedes another at 0.8.
  const auto rank = [](const RelationRow* row) {
    return std::tuple(row->PriorityLensesRange, !row->IsDefault, row->CommercialRatioMin);
  };
  // Rows with equal keys stay in input order, which is why that order matters. It also decides
  // which window FindLensWindow returns for a repeated lens.
  std::stable_sort(relations.begin(), relations.end(),
                   [&](const auto* a, const auto* b) { return rank(a) < rank(b); });
  std::vector<LensThrowWindow> windows;
  windows.reserve(relations.size());
  for (const RelationRow* relation : relations) {
    windows.push_back(EvaluateLensThrowWindow(*relation, situation));
  }
  return windows;
}

}  // namespace

LensThrowWindow EvaluateLensThrowWindow(const RelationRow& relation,
                                        const ThrowSituation& situation) {
  LensThrowWindow window{.lens_id = relation.IdLens,
                         .fit = relation.PriorityLensesRange,
                         .is_default = relation.IsDefault,
                         .commercial_min = relation.CommercialRatioMin,
                         .commercial_max = relation.CommercialRatioMax};
  window.has_formulas = !relation.FormulaRatioLWSW.empty() || !relation.FormulaRatioLTSW.empty() ||
                        !relation.FormulaRatioLWL.empty() || !relation.FormulaRatioLTL.empty();

  // Distance mode evaluates the LWL and LTL formulas at the throw distance; the other modes
  // evaluate LWSW and LTSW at the image width. If that length is too small, both bounds fall back
  // to the commercial ratios, even though has_formulas may be true.
  const bool by_distance = situation.mode == kModeDistance;
  if ((by_distance ? situation.l_m : situation.sw_m) > kLeastFormulaLength) {
    const FormulaValues values{situation.matrix_h, situation.matrix_v,
                               by_distance ? 0 : situation.sw_m, by_distance ? situation.l_m : 0};
    window.formula_min = LensFormulaRatio(
        by_distance ? relation.FormulaRatioLWL : relation.FormulaRatioLWSW, values);
    window.formula_max = LensFormulaRatio(
        by_distance ? relation.FormulaRatioLTL : relation.FormulaRatioLTSW, values);
  }
  // Each end falls back on its own: a formula minimum of 1.1 without a formula maximum, and
  // commercial ratios of 1.2 to 1.8, give 1.1 to 1.8.
  const double wide = window.formula_min > 0 ? window.formula_min : window.commercial_min;
  const double tele = window.formula_max > 0 ? window.formula_max : window.commercial_max;
  // The two ends may arrive reversed. An unknown end sorts low, so 1.2 and 0 become a tr_min of 0
  // and a tr_max of 1.2, whichever end was missing.
  window.tr_min = std::min(wide, tele);
  window.tr_max = std::max(wide, tele);
  return window;
}

std::vector<LensThrowWindow> CollectLensThrowWindows(const std::vector<RelationRow>& relations,
                                                     std::int32_t id_projector,
                                                     const ThrowSituation& situation) {
  std::vector<const RelationRow*> of_projector;
  of_projector.reserve(relations.size());
  for (const RelationRow& relation : relations) {
    if (relation.IdProjector == id_projector) of_projector.push_back(&relation);
  }
  return WindowsByRank(std::move(of_projector), situation);
}

std::vector<LensThrowWindow> CollectProjectorLensWindows(const ProjectorDatabase& database,
                                                         std::int32_t id_projector,
                                                         const ThrowSituation& situation) {
  if (id_projector <= 0) return {};
  return WindowsByRank(database.RelationsOfProjector(id_projector), situation);
}

const LensThrowWindow* FindLensWindow(const std::vector<LensThrowWindow>& windows,
                                      std::int32_t lens_id) {
  const auto found = std::find_if(windows.begin(), windows.end(),
                                  [&](const auto& window) { return window.lens_id == lens_id; });
  // Points into the caller's vector, so it is valid only until that vector is changed or
  // reassigned.
  return found == windows.end() ? nullptr : &*found;
}

bool LensWindowCovers(const LensThrowWindow& window, double tr, double tolerance) {
  const double low = window.tr_min, high = window.tr_max;
  // A real interval gets no tolerance: 1.2 to 1.8 does not cover 1.81.
  if (low > 0 && high > 0 && high - low > kPointWidth) return low <= tr && tr <= high;
  const double ratio = low > 0 ? low : high;
  // With a ratio of 1.5 and a tolerance of 0.02, 1.48 is covered and 1.54 is not. Testing the
  // ratio first avoids dividing by zero when both bounds are unknown.
  return ratio > 0 && std::abs(tr - ratio) / ratio <= tolerance;
}

std::optional<RatioSpan> WindowPositiveRange(const LensThrowWindow& window) {
  if (window.tr_min <= 0 && window.tr_max <= 0) return std::nullopt;
  return RatioSpan{window.tr_min > 0 ? window.tr_min : window.tr_max,
                   window.tr_max > 0 ? window.tr_max : window.tr_min};
}

bool IsPointWindow(const LensThrowWindow& window) {
  const std::optional<RatioSpan> span = WindowPositiveRange(window);
  // A window with one known bound has a span of zero width, so it counts as a point too.
  return span && span->high - span->low <= kPointWidth;
}

double LensWindowMidTr(double low, double high) {
  if (low > 0 && high > 0) return std::sqrt(low * high);
  return low > 0 ? low : high;
}

}  // namespace kavel
