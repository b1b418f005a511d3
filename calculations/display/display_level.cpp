// Level L8: numbers, ratios and names as they are displayed.
#include <stdexcept>

#include "calculations/calculation.h"
#include "calculations/display/display_sweep.h"
#include "calculations/display/projector_labels.h"
#include "calculations/levels.h"
#include "calculations/manager/manager_level.h"
#include "calculations/optics/gadget_level.h"
#include "calculations/scratch/database.h"
#include "engine/display/numbers.h"

namespace kavel {
namespace {

// The ticks of the gauge in the view and of the attribute manager's scale.
Json LogTicks(const Json& input) {
  // Both gadgets receive the same input unchanged. The generator's object is kept whole and gains
  // "ticks_am" beside its own "ticks", so one result holds both lists. A gadget answer without
  // "ticks" makes `at` throw.
  Json result = GeneratorHookL8("LogAxisTicks", input);
  result["ticks_am"] = AmGadgetsL8("LogAxisTicks", input).at("ticks");
  return result;
}

// Only the exact style "Gauge" goes to the generator. Any other text goes to the attribute
// manager's gadgets, which receive the whole input, style included.
Json RatioText(const Json& input) {
  return JsonTextAt(input, "style") == "Gauge" ? GeneratorHookL8("FormatThrowRatio", input)
                                               : AmGadgetsL8("FormatThrowRatio", input);
}

Json RatioOnCard(const Json& input) {
  const double ratio_h = JsonNumberAt(input, "ratio_h");
  const double ratio_v = JsonNumberAt(input, "ratio_v");
  const std::int32_t matrix_h = JsonIntegerAt(input, "matrix_h");
  const std::int32_t matrix_v = JsonIntegerAt(input, "matrix_v");
  return {{"text", RoundedCardRatioText(ratio_h, ratio_v, matrix_h, matrix_v)}};
}

Json PictureRatio(const Json& input) {
  // A missing flag counts as true, so the card's text needs an explicit false. That answer has
  // "text" alone, without "info" and "sheet".
  if (!input.value("eight_five_as_sixteen_ten", true)) return RatioOnCard(input);
  Json result = GeneratorHookL8("FormatImageRatio", input);
  result["sheet"] = AmGadgetsL8("InfoSheetRatio", input).at("text");
  return result;
}

Json ComposeName(const Json& input) {
  const ScratchDatabase scratch = MakeScratchDatabase(input);
  // The generator looks for "projector_id" and "lens_id" in its input, so it gets the ids of the
  // scratch rows and not the caller's description of them. `scratch` must stay in scope until the
  // call returns, because the generator gets a bare pointer to its database.
  const Json ids = {{"projector_id", scratch.projector_id}, {"lens_id", scratch.lens_id}};
  return GeneratorHookL8("ComposeAutoName", ids, scratch.database.get());
}

Json SampleGradient(const Json& input) {
  // The gradient's knots cannot be supplied by a case. Any value but this one name is refused, and
  // a missing "knots" already throws in `at`.
  if (input.at("knots") != "LumaDefaultGradient") {
    throw std::runtime_error("C4D only renders its own default ramp");
  }
  return SampleDefaultLumaGradient(JsonNumberAt(input, "t"));
}

Json LumaRange(const Json& input) {
  const double peak = JsonNumberAt(input, "peak_lux");
  const double low = JsonNumberAt(input, "min_lux");
  const double high = JsonNumberAt(input, "max_lux");
  return {{"range", LumaRangeToJson(JsonFlagAt(input, "auto_range"), peak, low, high)}};
}

Json LuxText(const Json& input) {
  return {{"text", FormatLux(JsonNumberAt(input, "lux"))}};
}

Json RefuseLuxStatistics(const Json&) {
  throw std::runtime_error("not replayable: C4D has no lux statistics (the engine took Blender's)");
}

Json ReconcileSolo(const Json& input) {
  return {{"muted", ReconcileSoloOnNulls(input.at("solo"))}};
}

Json FreeGroupName(const Json& input) {
  const Json& taken = input.at("taken");
  return {{"text", UniqueGroupNameInScratchDocument(taken, JsonTextAt(input, "wanted"))}};
}

}  // namespace

Json ParityLevelL8(const std::string& name, const Json& input) {
  // These names need no change to input or result, so they bypass the table below. No database
  // goes with them, so a calculation that needs the catalogue cannot be added to this list.
  if (name == "ThrowRatioSpectralColor" || name == "SplitAutoName" || name == "LensWindowMidTr" ||
      name == "RenameWithAutoName" || name == "BuildBrandCatalogue") {
    return GeneratorHookL8(name, input);
  }
  if (name == "EvenAxisTicks" || name == "TrScaleGraduation") return AmGadgetsL8(name, input);

  // "DbScan" ignores its input, because the sweep brings its own grids.
  static constexpr Calculation kCalculations[] = {
      {"LogAxisTicks", LogTicks},
      {"FormatThrowRatio", RatioText},
      {"FormatImageRatio", PictureRatio},
      {"ComposeAutoName", ComposeName},
      {"SampleGradient", SampleGradient},
      {"LumaRange", LumaRange},
      {"FormatLux", LuxText},
      {"ReconcileSolo", ReconcileSolo},
      {"UniqueGroupName", FreeGroupName},
      {"ComputeLuxStats", RefuseLuxStatistics},
      {"DbScan", [](const Json&) { return DisplayDbScan(); }},
  };
  return Calculate(kCalculations, "unknown L8 function ", name, input);
}

}  // namespace kavel
