/*
 * Reports the throw-ratio gauge as JSON: the span of a lens's bar, the effect of picking a lens,
 * and the scale with its bands. The scale can be had in two ways. BuildTrScale fills one straight
 * from a list of lens windows, while RecalcTrScale replays an optics update and reads back the
 * scale that it stored among the projector's parameters.
 */
#include "calculations/optics/gauge_json.h"

#include <stdexcept>
#include <utility>

#include "calculations/optics/optics_replay.h"
#include "engine/display/tr_scale.h"
#include "plugin/projector/parameters/gadget_types.h"

namespace kavel {
namespace {

// Writes each used band as a plain array of six numbers, with 1 or 0 for the active flag, where
// BuildTrScale writes objects with named keys.
Json StoredScaleToJson(const TrScaleData& scale) {
  Json bands = Json::array();
  for (const TrScaleWindow& band : scale.UsedBands()) {
    bands.push_back(
        {band.tr_min, band.tr_max, band.rgb.r, band.rgb.g, band.rgb.b, band.active ? 1 : 0});
  }
  return {{"tr", scale.tr},
          {"min", scale.axis_min},
          {"max", scale.axis_max},
          {"editable", scale.editable ? 1 : 0},
          {"lens_name", scale.lens_name},
          {"bands", std::move(bands)}};
}

}  // namespace

// The state is used directly as an index, so the order and number of the texts must match the
// values that CoverageState returns.
const char* CoverageText(std::int32_t cover_count) {
  static constexpr const char* kTexts[] = {"None", "One", "Several"};
  return kTexts[CoverageState(cover_count)];
}

// The answer is the pair [low, high], or null when the window has no positive range.
Json GaugeBarSpan(const LensThrowWindow& window) {
  const std::optional<RatioSpan> span = WindowPositiveRange(window);
  return span ? Json{span->low, span->high} : Json();
}

Json GaugeLensPick(const LensThrowWindow& window, std::int32_t current_lens_id, double current_tr) {
  const GaugeRetarget pick = RetargetThrowRatioToLens(window, current_lens_id, current_tr);
  return {{"move_tr", pick.move_tr},
          {"tr", pick.tr},
          {"switch_lens", pick.switch_lens},
          {"is_auto_switch", pick.is_auto_switch}};
}

Json BuildTrScale(const std::vector<LensThrowWindow>& windows, GaugeRequest request) {
  // The request is taken by value, so forcing this flag overrides what the caller asked without
  // changing the caller's copy.
  request.use_formula_range = true;
  TrScaleData scale;
  const std::vector<std::int32_t> indices = FillTrScaleWindows(windows, request, scale);
  Json bands = Json::array();
  for (std::size_t i = 0; i < indices.size(); ++i) {
    const TrScaleWindow& band = scale.bands[i];
    // indices[i] names the window that band i was made from. Bands need not line up with the input
    // list, so the lens id is looked up through this index and not through i.
    bands.push_back({{"window_index", indices[i]},
                     {"lens_id", windows[static_cast<std::size_t>(indices[i])].lens_id},
                     {"tr_min", band.tr_min},
                     {"tr_max", band.tr_max},
                     {"active", band.active},
                     {"rgb", {band.rgb.r, band.rgb.g, band.rgb.b}}});
  }
  return {{"tr", scale.tr},
          {"bands", std::move(bands)},
          {"axis_min", scale.axis_min},
          {"axis_max", scale.axis_max}};
}

Json RecalcTrScale(const Json& context_json, const Json& inputs) {
  OpticsCalcContext context = ReadCalcContext(context_json);
  // Lays the inputs over the parameters of the context, so it has to come before the replay that
  // solves from them.
  ReadCalcInputs(inputs, context.parameters);
  // A named object lives until the function returns, and so covers the replay; an unnamed
  // temporary would be gone before it started.
  const CalcOverrides overrides(context, false);
  const host::BaseContainer solved =
      ReplayOpticsUpdate(context.parameters, context.settings, false);
  const TrScaleData* scale = Get(solved, PROJECTOR_TR_SCALE);
  if (scale == nullptr) throw std::runtime_error("no TR scale written");
  // The same count is reported twice, as a number and as the text that CoverageText gives for it.
  const std::int32_t count = ReadPreviousLensCount(solved);
  return {{"tr", Get(solved, PROJECTOR_THROW_RATIO)},
          {"lens", Get(solved, PROJECTOR_LENS)},
          {"count", count},
          {"mounted", HasMountedLens(solved)},
          {"wire", CoverageText(count)},
          {"scale", StoredScaleToJson(*scale)}};
}

}  // namespace kavel
