// Level L2: the optics of one projector, and what typing a width or a distance does to them.
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/optics/lens_window_json.h"
#include "calculations/optics/optics_replay.h"
#include "calculations/vector_json.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/projector/optics/optics_edits.h"

namespace kavel {
namespace {

// Stored before a calculation, to tell afterwards whether it set the value.
constexpr double kUnsetRatio = -3;
// Small whole numbers are exact in a double, so the tests further down can use == and != without a
// tolerance.
constexpr double kUnsetDistance = -5;
constexpr double kUnsetFigure = -7;
constexpr double kUnsetSceneDistance = -9;

// Runs a calculation on the projector that the request describes.
template <Json (*answer)(const Json& input, host::BaseContainer& data,
                         const ProjectorSettings& record)>
Json InContext(const Json& input) {
  // Each request gets its own context, so `answer` may overwrite the parameters freely. The
  // overrides need a name: an unnamed temporary would be destroyed before `answer` runs, and this
  // one lasts until its result exists.
  OpticsCalcContext context = ApplyCalcRequest(input);
  const CalcOverrides overrides(context, LensLossOfRequest(input));
  return answer(input, context.parameters, context.settings);
}

double StoredMetres(const host::BaseContainer& data, const Param<double>& length) {
  return CentimetresAsMetres(Get(data, length));
}

Json ClampWidth(const Json& input, host::BaseContainer& data, const ProjectorSettings& record) {
  const double width = InputMetresAsCentimetres(input, "requested_sw_m");
  const double distance = InputMetresAsCentimetres(input, "throw_dist_m");
  return CentimetresAsMetres(ClampScreenWidthToThrow(data, &record, width, distance));
}

Json SnapWidth(const Json& input, host::BaseContainer& data, const ProjectorSettings& record) {
  const double width = InputMetresAsCentimetres(input, "sw_m");
  const double distance = InputMetresAsCentimetres(input, "throw_dist_m");
  return CentimetresAsMetres(SnapScreenWidthOutOfLensGap(data, &record, width, distance));
}

Json ApplyWidth(const Json& input, host::BaseContainer& data, const ProjectorSettings& record) {
  Set(data, PROJECTOR_WIDTH, InputMetresAsCentimetres(input, "current_sw_m"));
  Set(data, PROJECTOR_THROW_RATIO, JsonNumberAt(input, "current_tr"));
  const double width = InputMetresAsCentimetres(input, "requested_sw_m");
  const double distance = InputMetresAsCentimetres(input, "scene_dist_m");
  const bool applied = ApplyScreenWidthInput(data, &record, width, distance);
  // When the edit reports false, the container may still hold the current values, so zeros go out
  // in place of figures that would look like results. Test "applied" before using them.
  return {{"applied", applied},
          {"sw_request_m", applied ? StoredMetres(data, COMPUTED_WIDTH_REQUEST) : 0.0},
          {"sw_m", applied ? StoredMetres(data, PROJECTOR_WIDTH) : 0.0},
          {"throw_ratio", applied ? Get(data, PROJECTOR_THROW_RATIO) : 0.0}};
}

Json RatioRange(const Json& input, host::BaseContainer& data, const ProjectorSettings& record) {
  const ThrowRatioRange range =
      ResolveOpticsRange(data, &record, InputMetresAsCentimetres(input, "sw_m"));
  return {{"tr_min", range.tr_min}, {"tr_max", range.tr_max}, {"trusted", range.trusted}};
}

// Marks the ratio, pixel size and illuminance, runs the resync, and counts each as written once
// its mark is gone. If the lux still reads -7, the answer has "sets_lux" false and "lux" 0. Width
// and distance carry no mark and are reported as they stand.
Json Resync(const Json& input, host::BaseContainer& data, const ProjectorSettings& record) {
  Set(data, PROJECTOR_THROW_RATIO, kUnsetRatio);
  Set(data, PROJECTOR_PIXEL_SIZE, kUnsetFigure);
  Set(data, PROJECTOR_LUX, kUnsetFigure);
  ResyncOpticsToTarget(data, LoadedRecord(&record), InputMetresAsCentimetres(input, "dist_m"));
  // An untouched ratio is taken as a resync that did nothing, so the whole answer is null.
  if (Get(data, PROJECTOR_THROW_RATIO) == kUnsetRatio) return nullptr;
  const double pixel = Get(data, PROJECTOR_PIXEL_SIZE);
  const double lux = Get(data, PROJECTOR_LUX);
  return {{"sw_m", StoredMetres(data, PROJECTOR_WIDTH)},
          {"throw_ratio", Get(data, PROJECTOR_THROW_RATIO)},
          {"l_m", StoredMetres(data, PROJECTOR_DISTANCE)},
          {"sets_pixel", pixel != kUnsetFigure},
          {"pixel_mm", pixel != kUnsetFigure ? pixel : 0.0},
          {"sets_lux", lux != kUnsetFigure},
          {"lux", lux != kUnsetFigure ? lux : 0.0}};
}

// Both distances start as marks in either run. The ratio is an input as well as a possible result,
// so the container can hold its real value or a mark but not both. That is why the caller needs
// two runs.
host::BaseContainer ApplyTargetDistanceRequest(const Json& input, bool mark_ratio) {
  host::BaseContainer data;
  Set(data, PROJECTOR_CALC_MODE, ParseCalcMode(input.at("mode")));
  Set(data, PROJECTOR_WIDTH, InputMetresAsCentimetres(input, "sw_m"));
  Set(data, PROJECTOR_THROW_RATIO, mark_ratio ? kUnsetRatio : JsonNumberAt(input, "throw_ratio"));
  Set(data, PROJECTOR_DISTANCE, kUnsetDistance);
  Set(data, COMPUTED_SCENE_DISTANCE, kUnsetSceneDistance);
  StoreTargetDistance(data, InputMetresAsCentimetres(input, "dist_m"));
  return data;
}

// Takes the figures from the run with the real ratio and the flags from the run with the marked
// one. If a ratio of 1.5 is left alone, the first run cannot tell it from a calculated 1.5, but
// the second still shows -3.
Json FromTargetDistance(const Json& input) {
  const host::BaseContainer solved = ApplyTargetDistanceRequest(input, false);
  const host::BaseContainer marked = ApplyTargetDistanceRequest(input, true);
  if (Get(solved, COMPUTED_SCENE_DISTANCE) == kUnsetSceneDistance) return nullptr;
  // The width has no mark of its own. A projector distance that was written stands for both, so
  // "sets_sw" and "l_m" depend on this one test.
  const bool sets_width = Get(marked, PROJECTOR_DISTANCE) != kUnsetDistance;
  return {{"sw_m", StoredMetres(solved, PROJECTOR_WIDTH)},
          {"throw_ratio", Get(solved, PROJECTOR_THROW_RATIO)},
          {"l_m", sets_width ? StoredMetres(solved, PROJECTOR_DISTANCE) : 0.0},
          {"sets_sw", sets_width},
          {"sets_throw_ratio", Get(marked, PROJECTOR_THROW_RATIO) != kUnsetRatio}};
}

Json PixelScale(const Json& input) {
  host::BaseContainer data;
  Set(data, PROJECTOR_KIND,
      JsonFlagAt(input, "from_database") ? ProjectorKind::kDatabase : ProjectorKind::kCustom);
  Set(data, PROJECTOR_QUAD_PIXEL, JsonFlagAt(input, "quad_pixel_enabled"));
  const ProjectorSettings record = ReadQuadPixelRecord(input);
  return ProjectorPixelScale(data, &record);
}

// The lens is at the origin and the target on the z axis.
DistanceEdit ReadAxisEdit(const Json& input, bool measured, const char* wanted_key) {
  // The lens keeps the default position of DistanceEdit, so the target's z equals the current
  // distance: 9 m puts the target at (0, 0, 900).
  const double current = InputMetresAsCentimetres(input, "current_dist_m");
  return {.measured = measured,
          .target = {0, 0, current},
          .current = current,
          .wanted = InputMetresAsCentimetres(input, wanted_key)};
}

Json EditDistance(const Json& input) {
  const DistanceEdit edit = ReadAxisEdit(input, JsonFlagAt(input, "measured"), "requested_m");
  const DistanceMove move = PlanDistanceMove(edit);
  // Without a change the typed distance is given back, but at least 1 cm: 0.004 m is 0.4 cm, is
  // raised to 1 cm and goes out as 0.01.
  return {
      {"changes", move.changes},
      {"wanted_m", CentimetresAsMetres(move.changes ? move.distance : std::max(edit.wanted, 1.0))},
      {"axis_fraction", move.changes ? move.axis_fraction : 0.0}};
}

// Plans a measured edit, since the fraction stays 0 otherwise. A lens that ends 3 m nearer to a
// target 9 m away gives 0.333; one that backs away gives a negative value.
Json AxisMove(const Json& input) {
  return PlanDistanceMove(ReadAxisEdit(input, true, "wanted_dist_m")).axis_fraction;
}

Json LensMove(const Json& input) {
  const auto point = [&](const char* key) {
    return ToHostVector(ParseVec3Json(input.at(key)) * kHostUnitsPerMetre);
  };
  // `measured` keeps its default of true. The current distance is worked out from the two points,
  // so it cannot disagree with them.
  DistanceEdit edit{.lens = point("lens_pos"), .target = point("target_pos")};
  edit.current = Length(edit.target - edit.lens);
  edit.wanted = InputMetresAsCentimetres(input, "requested_m");
  const DistanceMove move = PlanDistanceMove(edit);
  // Null means that the edit changes nothing.
  return move.changes ? VectorToJson(move.move * kMetresPerHostUnit) : Json();
}

// A catalogue projector with one locked lens that loses no light, and a picture 5 m wide.
Json PlainLuxRequest(const Json& input, const char* lumens_key) {
  constexpr double kColumns = 1920;
  const double aspect = JsonNumberAt(input, "aspect_vh");
  // The matrix needs whole rows. An aspect of 0.5625 gives 1080 rows and passes. An aspect of
  // 0.333 gives 639.36, rounded to 639, whose aspect is 0.3328; that throws, as the answer would
  // be for another picture shape.
  const double rows = std::round(aspect * kColumns);
  if (std::abs(rows / kColumns - aspect) > 1e-12) {
    throw std::runtime_error("aspect not representable on a 1920 matrix");
  }
  const double lumens = JsonNumberAt(input, lumens_key);
  const RelationRow lens{
      .IdProjector = 1, .IdLens = 1, .CommercialRatioMin = 1, .CommercialRatioMax = 1};
  Json context = SampleContext({lens}, lens.IdLens, lumens);
  context.update({{"lens_locked", true}, {"matrix_h", kColumns}, {"matrix_v", rows}});
  // The inputs form a full set, with lengths in metres, so a caller overwrites just the ones that
  // its question depends on.
  return {{"context", context},
          {"inputs",
           {{"mode", "SW"},
            {"sw_m", 5.0},
            {"sw_request_m", 0.0},
            {"l_m", 9.0},
            {"pixel_mm", 1.0},
            {"lux", 100.0},
            {"throw_ratio", 1.5},
            {"scene_dist_m", 0.0}}}};
}

Json WidthForLux(const Json& input) {
  Json request = PlainLuxRequest(input, "lumens");
  // `context`, `inputs` and `lens` are references into `request`. As copies, they would leave the
  // plain values in what SolveLuxTarget receives.
  Json& context = request["context"];
  // Without light no width reaches the wanted illuminance, so the solver is not run.
  if (JsonNumberAt(context, "lumens") <= 0) return 0.0;
  context["lens_loss_preference"] = JsonFlagAt(input, "apply_loss");
  Json& inputs = request["inputs"];
  inputs["mode"] = "Lux";
  inputs["lux"] = JsonNumberAt(input, "want_lux");
  inputs["throw_ratio"] = JsonNumberAt(input, "throw_ratio");
  inputs["scene_dist_m"] = JsonNumberAt(input, "scene_dist_m");
  Json& lens = context["relations"][0];
  lens["CommercialRatioMin"] = JsonNumberAt(input, "commercial_min");
  lens["CommercialRatioMax"] = JsonNumberAt(input, "commercial_max");
  lens["LuminosityLossW"] = JsonNumberAt(input, "loss_w");
  lens["LuminosityLossT"] = JsonNumberAt(input, "loss_t");
  return SolveLuxTarget(request)["sw_wanted_m"];
}

// Keeps the plain request's "SW" mode, so the width is the given figure and the lux is a result of
// it, not the 100 among the inputs.
Json Illuminance(const Json& input) {
  Json request = PlainLuxRequest(input, "lumens_out");
  request["inputs"]["sw_m"] = JsonNumberAt(input, "sw_m");
  return SolveLuxTarget(request)["lux"];
}

}  // namespace

// The instances of InContext have the same signature as the functions that read their request
// directly, so both kinds fit in one table.
Json GeneratorHookL2(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"RecalculateOptics", RecalculateOptics},
      {"ClampScreenWidthToThrow", InContext<ClampWidth>},
      {"SnapScreenWidthOutOfLensGap", InContext<SnapWidth>},
      {"ApplyScreenWidthInput", InContext<ApplyWidth>},
      {"ResolveOpticsRange", InContext<RatioRange>},
      {"ResyncOpticsToTarget", InContext<Resync>},
      {"OpticsFromTargetDistance", FromTargetDistance},
      {"ProjectorPixelScale", PixelScale},
      {"EditThrowDistance", EditDistance},
      {"AxisMoveForDistance", AxisMove},
      {"LensMoveForDistance", LensMove},
      {"ScreenWidthForLux", WidthForLux},
      {"IlluminanceOnImage", Illuminance},
  };
  return Calculate(kCalculations, "unknown or Blender-only function: ", name, input);
}

}  // namespace kavel
