/*
 * Answers named calculations about throw ratios, the info sheet and typed values by reading JSON,
 * calling the engine and writing its result as JSON. The entry points for L8 and L13 find their
 * handler in a constant table through Calculate. The one for L12 compares names itself, since one
 * of its answers also needs the database. Handlers keep no state between calls. Lengths come in
 * and go out in metres and are converted around the engine calls.
 */
#include "calculations/optics/gadget_level.h"

#include <cmath>
#include <stdexcept>
#include <utility>

#include "calculations/calculation.h"
#include "calculations/optics/lens_window_json.h"
#include "engine/catalogue/records.h"
#include "engine/display/info_sheet.h"
#include "engine/display/numbers.h"
#include "engine/display/tr_axis.h"
#include "engine/optics/input_floors.h"
#include "plugin/base/frame_conversions.h"

namespace kavel {
namespace {

// The last decimal count in the grid, itself included: 0 to 4 gives five entries.
constexpr std::int32_t kMostGridDecimals = 4;

// Shared by the single calculation and the grid, so that a graduation has the same keys in both.
// The labels come from the same engine call as the ticks, not from formatting them here.
Json GraduationToJson(double low, double high) {
  const auto [axis, labels] = TrScaleGraduation(low, high);
  return {{"ticks", axis.ticks},
          {"even_step", axis.step},
          {"step_decimals", axis.decimals},
          {"labels", labels}};
}

Json LogTicks(const Json& input) {
  // Reading this into a local fixes the order. C++ leaves the order of evaluating arguments open,
  // so with both members bad either one could otherwise be the first to fail.
  const double low = JsonNumberAt(input, "lo");
  return {{"ticks", LogAxisTicks(low, JsonNumberAt(input, "hi"))}};
}

// Reports decimals only for a scale with evenly spaced ticks.
Json EvenTicks(const Json& input) {
  const double low = JsonNumberAt(input, "lo");
  const double high = JsonNumberAt(input, "hi");
  const AxisTicks inner = LinearAxisTicks(low, high);
  Json result = {{"ticks", inner.ticks}, {"step", inner.step}};
  // The test holds while the upper end is at most three times the lower. From 1 to 3 it compares 3
  // with 3 and decimals are reported; from 1 to 4 it compares 3 with 4 and the key is left out.
  // The ticks and the step come from LinearAxisTicks in both cases.
  if (3 * low >= high) result["decimals"] = ScaleTicks(low, high).decimals;
  return result;
}

Json ScaleGraduation(const Json& input) {
  const double low = JsonNumberAt(input, "lo");
  return GraduationToJson(low, JsonNumberAt(input, "hi"));
}

Json SheetRatio(const Json& input) {
  const double ratio_h = JsonNumberAt(input, "ratio_h");
  const double ratio_v = JsonNumberAt(input, "ratio_v");
  // Taken out of the argument list for the same reason as the ratios: the members are then read in
  // a fixed order.
  const std::int32_t matrix_h = JsonIntegerAt(input, "matrix_h");
  return {{"text", InfoSheetRatio(matrix_h, JsonIntegerAt(input, "matrix_v"), ratio_h, ratio_v)}};
}

// The style must match exactly, so "fixed" in lower case throws. "decimals" and "trim" are read
// for "Fixed" alone, where they default to 2 and false; the other styles ignore them.
Json RatioText(const Json& input) {
  const std::string style = JsonTextAt(input, "style");
  const double ratio = JsonNumberAt(input, "tr");
  if (style == "Compact") return {{"text", FormatNumber(kTwoDigits, ratio)}};
  if (style == "Field") return {{"text", FormatNumber(kThreeDecimals, ratio)}};
  if (style != "Fixed") throw std::runtime_error("am_gadgets has no TR style " + style);
  const std::int32_t decimals = JsonIntegerOr(input, "decimals", 2);
  return {{"text", FormatNumber(kGivenDecimals, decimals, input.value("trim", false), ratio)}};
}

// The position in "fixed" is the number of decimals, and each entry is a pair: the text with
// trimming off, then with it on. Entry 2 thus holds both forms for two decimals.
Json RatioInEveryStyle(double ratio) {
  Json fixed = Json::array();
  for (std::int32_t decimals = 0; decimals <= kMostGridDecimals; ++decimals) {
    fixed.push_back(Json::array({FormatNumber(kGivenDecimals, decimals, false, ratio),
                                 FormatNumber(kGivenDecimals, decimals, true, ratio)}));
  }
  return {{"compact", FormatNumber(kTwoDigits, ratio)},
          {"field", FormatNumber(kThreeDecimals, ratio)},
          {"fixed", std::move(fixed)}};
}

// Answers many spans and ratios in one call. The lists are parallel: "graduation" and "log_ticks"
// have one entry for each span, and "texts" has one for each ratio, in the order of the input.
Json Grid(const Json& input) {
  Json graduations = Json::array();
  Json log_ticks = Json::array();
  // Converting to a vector makes a value that is not an array throw. Looping over the JSON itself
  // would accept a lone number as a list of one.
  for (const Json& span : input.at("spans").get<std::vector<Json>>()) {
    const auto low = span.at(0).get<double>();
    const auto high = span.at(1).get<double>();
    graduations.push_back(GraduationToJson(low, high));
    log_ticks.push_back(LogAxisTicks(low, high));
  }
  Json texts = Json::array();
  for (const double ratio : input.at("trs").get<std::vector<double>>()) {
    texts.push_back(RatioInEveryStyle(ratio));
  }
  return {{"graduation", std::move(graduations)},
          {"log_ticks", std::move(log_ticks)},
          {"texts", std::move(texts)}};
}

// The projector's id is the one member that must be given. Left out, the other ids and the live
// ratio become 0 and the flags false.
InfoSheetRequest InfoSheetRequestFromJson(const Json& input) {
  return {.ids = {JsonIntegerAt(input, "id_projector"), JsonIntegerOr(input, "id_lens", 0),
                  JsonIntegerOr(input, "frame_ref", 0)},
          .loss_shown = input.value("loss_shown", false),
          .live_tr = input.value("live_tr", 0.0),
          .live_several = input.value("live_several", false),
          .quad_pixel = input.value("quad_pixel", false)};
}

Json InfoSheetToJson(const InfoSheet& sheet) {
  Json sections = Json::array();
  for (const InfoSheetSection& section : sheet.sections) {
    Json cells = Json::array();
    // Cells are written as pairs in an array rather than as keys of an object, so their order and
    // any repeated labels survive.
    for (const auto& [label, value] : section.cells) cells.push_back(Json::array({label, value}));
    sections.push_back({{"caption", section.caption}, {"cells", std::move(cells)}});
  }
  return {{"title", sheet.title},
          {"subtitle", sheet.subtitle},
          {"frame", sheet.frame_caption},
          {"frame_ref", sheet.frame_name},
          {"empty_reason", sheet.empty_reason},
          {"sections", std::move(sections)}};
}

CalcModeIndex ParseGadgetCalcMode(const Json& text) {
  return ModeIndex(ParseCalcMode(text));
}

Json FloorBlockInput(const Json& input) {
  const CalcModeIndex mode = ParseGadgetCalcMode(input.at("mode"));
  // Width and distance come in metres but are floored in host units, so they are scaled up for the
  // call and back down after it. The other modes use a scale of 1 and pass through unconverted.
  // The answer is a bare number, not an object.
  const double scale = mode == kModeWidth || mode == kModeDistance ? kHostUnitsPerMetre : 1;
  return FloorByKind(mode, JsonNumberAt(input, "value") * scale, kHostUnitsPerMetre).value / scale;
}

Json FloorRatioInput(const Json& input) {
  return PositiveOrMilli(JsonNumberAt(input, "tr")).value;
}

Json HonourRequest(const Json& input) {
  const CalcModeIndex mode = ParseGadgetCalcMode(input.at("mode"));
  const ModeValues current{.width = InputMetresAsCentimetres(input, "sw_m"),
                           .distance = InputMetresAsCentimetres(input, "l_m"),
                           .pixel_mm = JsonNumberAt(input, "pixel_mm"),
                           .lux = JsonNumberAt(input, "lux")};
  // No distance is read for the request, so that field keeps its default; the distance in the
  // answer comes from the target that the engine computes.
  const ModeValues requested{.width = InputMetresAsCentimetres(input, "sw_in_m"),
                             .pixel_mm = JsonNumberAt(input, "pixel_in_mm"),
                             .lux = JsonNumberAt(input, "lux_in")};
  const ModeTarget target = ComputeModeTarget(mode, current, requested, kHostUnitsPerMetre);
  for (const double figure :
       {target.requested_width, target.distance, target.pixel_mm, target.lux}) {
    // JSON has no way to write NaN. One such figure makes the whole answer null, so a reader never
    // gets an object with some figures missing.
    if (std::isnan(figure)) return nullptr;
  }
  return {{"applies", target.applies},
          {"request_width_m", CentimetresAsMetres(target.requested_width)},
          {"distance_m", CentimetresAsMetres(target.distance)},
          {"pixel_mm", target.pixel_mm},
          {"lux", target.lux}};
}

}  // namespace

Json AmGadgetsL8(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"LogAxisTicks", LogTicks},
      {"EvenAxisTicks", EvenTicks},
      {"TrScaleGraduation", ScaleGraduation},
      {"InfoSheetRatio", SheetRatio},
      {"FormatThrowRatio", RatioText},
      {"Grid", Grid},
  };
  return Calculate(kCalculations, "am_gadgets: no L8 function ", name, input);
}

Json AmGadgetsL12(const std::string& name, const Json& input, const ProjectorDatabase* database) {
  if (name == "ParseId") return SpecParseId(JsonTextAt(input, "text"));
  if (name != "InfoSheet") throw std::runtime_error("am_gadgets: no L12 function " + name);
  const InfoSheetRequest request = InfoSheetRequestFromJson(input);
  // An id of 0 or below gives the empty sheet even when there is a database. The null test comes
  // first and also guards the dereference in the next statement.
  const bool has_model = database != nullptr && request.ids.id_projector > 0;
  return InfoSheetToJson(has_model ? LayoutInfoSheet(request, *database) : InfoSheet());
}

Json AmGadgetsL13(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"FloorCalcBlockInput", FloorBlockInput},
      {"FloorThrowRatioInput", FloorRatioInput},
      {"HonourRequest", HonourRequest},
  };
  return Calculate(kCalculations, "am_gadgets: no L13 function ", name, input);
}

}  // namespace kavel
