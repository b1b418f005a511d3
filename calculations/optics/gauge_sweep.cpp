// Replays the throw-ratio gauge for every model of the catalogue, at fixed sample values.
#include <algorithm>
#include <cmath>
#include <utility>

#include "calculations/catalogue_calculation.h"
#include "calculations/optics/gauge_json.h"
#include "calculations/optics/lens_window_json.h"
#include "calculations/optics/optics_context.h"
#include "plugin/projector/optics/viewport_gauge.h"

namespace kavel {
namespace {

// One frame for each layout, so the boxes of two models differ only because of their windows and
// ratios.
constexpr ScreenFrame kFrame = {0, 0, 1600, 900};

struct Model {
  std::int32_t id = 0;
  MatrixSize matrix;
  std::vector<RelationRow> relations;
};

// Ratios around and on both ends of the lenses' range.
std::vector<double> ProbeRatios(RatioSpan range) {
  const auto [lo, hi] = range;
  // A range without a positive low end, or with both ends equal, leaves the single probe 1.5. The
  // negated test also catches NaN, for which a plain comparison would be false.
  if (!(lo > 0 && hi > lo)) return {1.5};
  // For a range of 1.2 to 2.0 the probes are 0.72, 1.2, 1.20012, about 1.549 (the geometric
  // middle), 1.97, 2.0, 2.03, 3.0 and the fixed 1.5.
  return {0.6 * lo, lo, 1.0001 * lo, std::sqrt(lo * hi), 0.985 * hi, hi, 1.015 * hi, 1.5 * hi, 1.5};
}

Json LayoutToJson(const std::vector<LensThrowWindow>& windows, double tr) {
  const TrGaugeCache gauge = LayoutTrGauge(windows, {.frame = kFrame, .tr = tr});
  Json slots = Json::array();
  // The binding names each member of a slot in declaration order, so a change to the slot type
  // must be matched here. The fixed ratio is bound but not written.
  for (const auto& [lens_id, tr_min, tr_max, box, fixed_ratio] : gauge.slots) {
    slots.push_back({lens_id, tr_min, tr_max, box.x0, box.y0, box.x1, box.y1});
  }
  return {{"tr", tr},
          {"valid", gauge.valid},
          {"g", {gauge.axis_min, gauge.axis_max}},
          {"track", {gauge.bars.x0, gauge.bars.y0, gauge.bars.x1, gauge.bars.y1}},
          {"pos", gauge.tr_pos},
          {"slots", std::move(slots)}};
}

Json GaugeCase(const Model& model, const char* mode, double width, double distance) {
  const std::vector<LensThrowWindow> windows = CollectLensThrowWindows(
      model.relations, model.id,
      {ModeIndex(ParseCalcMode(mode)), model.matrix.width, model.matrix.height, width, distance});
  // Without an envelope the default span stands in, both for the probes and for the fallback
  // bounds of the scales below.
  const RatioSpan range = ThrowRatioEnvelope(windows).value_or(RatioSpan());
  const std::vector<double> probes = ProbeRatios(range);

  Json result = {
      {"mode", mode}, {"sw_m", width}, {"l_m", distance}, {"order", GaugeBarOrder(windows)}};
  // Created up front so that a model without windows still gets empty lists. "layouts" and
  // "scales" need no such step, because ProbeRatios returns at least one ratio.
  for (const char* list : {"windows", "spans", "picks"}) result[list] = Json::array();
  for (const LensThrowWindow& window : windows) {
    result["windows"].push_back({window.lens_id, window.tr_min, window.tr_max, window.fit});
    result["spans"].push_back(GaugeBarSpan(window));
    for (const double tr : probes) {
      // Each pair asks first with the window's own lens as the current one, then with the first
      // window's lens. For the first window both answers are therefore the same question.
      result["picks"].push_back(Json::array({GaugeLensPick(window, window.lens_id, tr),
                                             GaugeLensPick(window, windows.front().lens_id, tr)}));
    }
  }
  for (const double tr : probes) {
    result["layouts"].push_back(LayoutToJson(windows, tr));
    for (const bool locked : {false, true}) {
      // The last window's lens is the active one. The check for an empty list comes first because
      // back() needs an element; 0 then stands for no lens.
      result["scales"].push_back(
          BuildTrScale(windows, {.tr = tr,
                                 .active_lens_id = windows.empty() ? 0 : windows.back().lens_id,
                                 .lens_locked = locked,
                                 .fallback_lo = range.low,
                                 .fallback_hi = range.high}));
    }
  }
  return result;
}

// The last one marked as default, else the first.
std::int32_t SampleLens(const std::vector<RelationRow>& relations) {
  // Searching backwards finds the last default: with lenses 11 and 12 marked and 13 not, the
  // result is 12. The list must not be empty, since the fallback takes its front.
  const auto found = std::find_if(relations.rbegin(), relations.rend(),
                                  [](const RelationRow& relation) { return relation.IsDefault; });
  return found == relations.rend() ? relations.front().IdLens : found->IdLens;
}

Json Recalculations(const Model& model) {
  Json results = Json::array();
  // SampleLens and SampleContext both take the front of the list, so a model without lenses must
  // leave here.
  if (model.relations.empty()) return results;
  Json context = SampleContext(model.relations, SampleLens(model.relations), 10000);
  context.update({{"matrix_h", model.matrix.width}, {"matrix_v", model.matrix.height}});
  Json inputs = {{"sw_m", 4.0},     {"sw_request_m", 4.0}, {"l_m", 6.0},
                 {"pixel_mm", 2.0}, {"lux", 300.0},        {"scene_dist_m", 6.0}};
  for (const bool locked : {false, true}) {
    context["lens_locked"] = locked;
    for (const char* mode : {"SW", "L", "Pixel"}) {
      for (const double tr : {0.4, 1.2, 2.5, 6.0}) {
        inputs.update({{"mode", mode}, {"throw_ratio", tr}});
        // The result is stored first and then tagged, through the reference that emplace_back
        // returns, with the combination that led to it. Two lock states, three modes and four
        // ratios give 24 records.
        results.emplace_back(RecalcTrScale(context, inputs))["in"] = {locked, mode, tr};
      }
    }
  }
  return results;
}

Json ModelToJson(const Model& model) {
  Json sets = Json::array();
  for (const char* mode : {"SW", "L"}) {
    sets.push_back(GaugeCase(model, mode, 3, 5));
    sets.push_back(GaugeCase(model, mode, 8, 15));
  }
  Json result = {{"id", model.id}, {"relations", model.relations.size()}};
  result["sets"] = std::move(sets);
  result["recalcs"] = Recalculations(model);
  return result;
}

}  // namespace

Json GaugeDbScan() {
  const auto database = RequireSharedCatalogue("the shared database is not loaded");
  Json result = {{"models", Json::array()}};
  for (const ProjectorRow& row : database->Projectors()) {
    // A matrix side below 1 is raised to 1, so 0 by 1080 becomes 1 by 1080 and the window
    // calculation gets positive sides.
    result["models"].push_back(
        ModelToJson({.id = row.IdProjector,
                     .matrix = {std::max(row.MatrixH, 1), std::max(row.MatrixV, 1)},
                     .relations = CopyRelationsOfProjector(*database, row.IdProjector)}));
  }
  return result;
}

}  // namespace kavel
