// Level L1: the throw ratios that a projector's lenses cover, and which lens to use.
#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/optics/lens_reselection.h"
#include "calculations/optics/lens_window_json.h"
#include "engine/optics/formula.h"
#include "engine/optics/lens_choice.h"
#include "engine/optics/lens_menu.h"

namespace kavel {
namespace {

// The keys are the catalogue's column names.
RelationRow RelationRowFromJson(const Json& value) {
  // Stricter than ReadLensRelation: text where a ratio is expected throws and is not skipped. The
  // two luminosity losses are not read, so they keep the row's defaults.
  return {.IdProjector = JsonIntegerOr(value, "IdProjector", 0),
          .IdLens = JsonIntegerOr(value, "IdLens", 0),
          .CommercialRatioMin = value.value("CommercialRatioMin", 0.0),
          .CommercialRatioMax = value.value("CommercialRatioMax", 0.0),
          .FormulaRatioLWSW = value.value("FormulaRatioLWSW", ""),
          .FormulaRatioLTSW = value.value("FormulaRatioLTSW", ""),
          .FormulaRatioLWL = value.value("FormulaRatioLWL", ""),
          .FormulaRatioLTL = value.value("FormulaRatioLTL", ""),
          .IsDefault = JsonIntegerOr(value, "IsDefault", 0) != 0,
          .PriorityLensesRange = JsonIntegerOr(value, "PriorityLensesRange", 0)};
}

// Reads from the top level of the request, where these members stand beside "relation" or
// "relations".
ThrowSituation SituationFromJson(const Json& input) {
  ThrowSituation situation;
  situation.mode = ModeIndex(ParseCalcMode(input.at("mode")));
  situation.sw_m = JsonNumberAt(input, "sw_m");
  situation.l_m = JsonNumberAt(input, "l_m");
  situation.matrix_h = JsonIntegerAt(input, "matrix_h");
  situation.matrix_v = JsonIntegerAt(input, "matrix_v");
  return situation;
}

std::vector<std::int32_t> LensIdsFromJson(const Json& value) {
  std::vector<std::int32_t> ids;
  // Converting to a vector first makes anything but an array throw. Iterating over the JSON value
  // directly would accept null as an empty list.
  for (const Json& id : value.get<std::vector<Json>>()) ids.push_back(JsonInteger(id));
  return ids;
}

Json EvaluateFormula(const Json& input) {
  const std::string formula = JsonTextAt(input, "formula");
  FormulaValues values;
  values.sw_m = JsonNumberAt(input, "sw_m");
  values.l_m = JsonNumberAt(input, "l_m");
  values.matrix_h = JsonIntegerAt(input, "matrix_h");
  values.matrix_v = JsonIntegerAt(input, "matrix_v");
  const auto ratio = EvaluateLensFormula(formula, values);
  // Null tells a formula without a result apart from one whose result is 0. Both branches are
  // spelled out as Json because a conditional needs a common type.
  return ratio ? Json(*ratio) : Json();
}

Json EvaluateWindow(const Json& input) {
  const RelationRow relation = RelationRowFromJson(input.at("relation"));
  return LensThrowWindowToJson(EvaluateLensThrowWindow(relation, SituationFromJson(input)));
}

Json CollectWindows(const Json& input) {
  std::vector<RelationRow> relations;
  // The rows are converted before the projector id is read, so a faulty row is reported first. As
  // in LensIdsFromJson, null is not accepted as an empty list.
  for (const Json& row : input.at("relations").get<std::vector<Json>>()) {
    relations.push_back(RelationRowFromJson(row));
  }
  const std::int32_t projector = JsonIntegerAt(input, "id_projector");
  Json windows = Json::array();
  // One situation serves all the rows, and the windows are written in the order in which the
  // engine returns them.
  for (const auto& window :
       CollectLensThrowWindows(relations, projector, SituationFromJson(input))) {
    windows.push_back(LensThrowWindowToJson(window));
  }
  return windows;
}

Json ResolveRange(const Json& input) {
  const auto windows = LensWindowsFromJson(input.at("windows"));
  // The custom bounds are read even when "is_custom" is false, so a request has to carry them in
  // either case.
  const LensUse use = {.active_lens_id = JsonIntegerAt(input, "active_lens_id"),
                       .lens_locked = JsonFlagAt(input, "lens_locked"),
                       .use_formula_range = JsonFlagAt(input, "use_formula_range"),
                       .is_custom = JsonFlagAt(input, "is_custom"),
                       .custom_tr_min = JsonNumberAt(input, "custom_tr_min"),
                       .custom_tr_max = JsonNumberAt(input, "custom_tr_max")};
  const ThrowRatioRange range = ResolveThrowRatioRange(windows, use);
  return {{"tr_min", range.tr_min}, {"tr_max", range.tr_max}, {"trusted", range.trusted}};
}

Json WindowCovers(const Json& input) {
  const LensThrowWindow window = LensWindowFromJson(input.at("window"));
  const double ratio = JsonNumberAt(input, "tr");
  // "tolerance" is the only optional member; without it the engine's own constant applies.
  return LensWindowCovers(window, ratio, input.value("tolerance", kCoverTolerance));
}

Json Envelope(const Json& input) {
  const auto envelope = ThrowRatioEnvelope(LensWindowsFromJson(input.at("windows")));
  // Null when the windows give no common range, otherwise the pair of low and high.
  return envelope ? Json::array({envelope->low, envelope->high}) : Json();
}

Json CountCovering(const Json& input) {
  const auto windows = LensWindowsFromJson(input.at("windows"));
  return CountLensesCovering(windows, JsonNumberAt(input, "tr"));
}

Json ChooseLens(const Json& input) {
  // The list is used as it comes and nothing here sorts it, so the caller must put the preferred
  // lens first. If lenses 8 and 3 both cover the ratio, in that order, and the current lens is 5,
  // the answer is lens 8 with a match count of 2 and "switched" true.
  const auto windows = LensWindowsFromJson(input.at("sorted_windows"));
  const double ratio = JsonNumberAt(input, "tr");
  const LensChoice choice =
      ChooseLensForThrowRatio(windows, JsonIntegerAt(input, "current_lens_id"), ratio);
  return {{"lens_id", choice.lens_id},
          {"match_count", choice.match_count},
          {"switched", choice.switched},
          {"from_gap_fallback", choice.from_gap_fallback}};
}

Json StatusFromCount(const Json& input) {
  const std::int32_t count = JsonIntegerAt(input, "cover_count");
  const bool is_custom = JsonFlagAt(input, "is_custom");
  // Any status other than the two named ones is reported as "Unknown", and so would be one that is
  // added to the enumeration later.
  switch (StatusFromCoverCount(count, is_custom, JsonFlagAt(input, "has_projector"))) {
    case kFeasible:
      return "Feasible";
    case kOutOfRange:
      return "OutOfRange";
    default:
      return "Unknown";
  }
}

Json OfferedInMenu(const Json& input) {
  // The ids and the windows are separate lists. Despite the key, the ids are not sorted here; they
  // are passed on in the order given.
  const auto ids = LensIdsFromJson(input.at("sorted_lens_ids"));
  const auto windows = LensWindowsFromJson(input.at("windows"));
  const double ratio = JsonNumberAt(input, "tr");
  const std::int32_t active = JsonIntegerAt(input, "active_lens_id");
  return LensesOfferedInMenu(ids, windows, active, JsonFlagAt(input, "lens_locked"), ratio);
}

Json LightLoss(const Json& input) {
  const LensLossFigures figures = {.loss_w = JsonNumberAt(input, "loss_w"),
                                   .loss_t = JsonNumberAt(input, "loss_t"),
                                   .commercial_min = JsonNumberAt(input, "commercial_min"),
                                   .commercial_max = JsonNumberAt(input, "commercial_max")};
  // Only the percentage of the engine's result is returned. LossAtThrowRatio below takes similar
  // figures but works out its answer without the engine.
  return LensLightLossPercent(figures, JsonNumberAt(input, "tr")).percent;
}

// Plain interpolation between the wide and the tele end, without the product's clamping. A negative
// loss means unknown.
Json LossAtThrowRatio(const Json& input) {
  const double loss_w = JsonNumberAt(input, "loss_w");
  const double loss_t = JsonNumberAt(input, "loss_t");
  const double low = JsonNumberAt(input, "ratio_min");
  const double high = JsonNumberAt(input, "ratio_max");
  const double ratio = JsonNumberAt(input, "throw_ratio");
  // One known end stands for the whole range: with -1 at the wide end and 12 at the tele end the
  // result is 12 at any ratio. If both are unknown the result is -1.
  if (loss_w < 0) return loss_t < 0 ? -1 : loss_t;
  // This must come before the interpolation, because equal bounds would divide by zero there. An
  // empty or reversed range yields the wide loss, even for a ratio above both bounds.
  if (loss_t < 0 || high <= low || ratio <= low) return loss_w;
  if (ratio >= high) return loss_t;
  // Only ratios strictly between the bounds get here. Losses of 10 and 20 over 1.0 to 2.0 give 10
  // + 10 * 0.25 / 1.0 = 12.5 at a ratio of 1.25.
  return loss_w + (loss_t - loss_w) * (ratio - low) / (high - low);
}

}  // namespace

// Each entry takes the whole request and reads its own members from it. The keys mostly carry the
// name of the engine function behind them, not that of the local wrapper, and callers depend on
// them.
Json ParityLevelL1(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"EvaluateLensFormula", EvaluateFormula},    {"EvaluateLensThrowWindow", EvaluateWindow},
      {"CollectLensThrowWindows", CollectWindows}, {"ResolveThrowRatioRange", ResolveRange},
      {"LensWindowCovers", WindowCovers},          {"ThrowRatioEnvelope", Envelope},
      {"CountLensesCovering", CountCovering},      {"ChooseLensForThrowRatio", ChooseLens},
      {"StatusFromCoverCount", StatusFromCount},   {"LensesOfferedInMenu", OfferedInMenu},
      {"LensLightLossPercent", LightLoss},         {"LuminosityLossAtThrowRatio", LossAtThrowRatio},
  };
  return Calculate(kCalculations, "unknown function: ", name, input);
}

}  // namespace kavel
