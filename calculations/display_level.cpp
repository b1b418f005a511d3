// Level L8: numbers, ratios and names as they are displayed.
#include <algorithm>
#include <optional>
#include <stdexcept>

#include "calculations/bitmap_json.h"
#include "calculations/calculation.h"
#include "calculations/gadget_level.h"
#include "calculations/levels.h"
#include "calculations/manager_level.h"
#include "calculations/scratch_database.h"
#include "engine/card/card_texts.h"
#include "engine/catalogue/brand_catalogue.h"
#include "engine/display/automatic_names.h"
#include "engine/display/colours.h"
#include "engine/display/image_ratio.h"
#include "engine/display/numbers.h"
#include "engine/display/scale_ticks.h"
#include "engine/math/counts.h"
#include "engine/optics/lens_windows.h"
#include "plugin/illuminance/luma_settings.h"

namespace kavel {
namespace {

// The first three members are copied from the name; "full" is put together by the engine on each
// call. Composed and split names both pass through here, so their answers have the same shape.
Json AutoNameToJson(const AutoName& name) {
  return {{"head", name.head},
          {"model", name.model},
          {"lens", name.lens},
          {"full", AutoNameFull(name)}};
}

// An item needs "ref" and "name". Without a "series" it gets an empty one, and without "lumens" it
// gets 0.
CatalogueItem CatalogueItemFromJson(const Json& value) {
  CatalogueItem item;
  item.ref = JsonIntegerAt(value, "ref");
  item.name = JsonTextAt(value, "name");
  item.series = value.value("series", "");
  item.lumens = value.value("lumens", 0.0);
  return item;
}

Json GroupToJson(const CatalogueGroup& group) {
  return {{"label", group.label},
          {"short_label", group.short_label},
          {"from_series", group.from_series},
          {"lumens", group.lumens},
          {"items", group.items}};
}

// Includes the results of the queries that the product makes on a catalogue.
Json BrandCatalogueToJson(const BrandCatalogue& catalogue) {
  // Refs and pairs are collected in the order of the catalogue's items, and a ref that occurs
  // twice appears twice. Each pair is a ref followed by the group that the engine finds for it.
  Json refs = Json::array();
  Json group_of = Json::array();
  for (const CatalogueItem& item : catalogue.items) {
    refs.push_back(item.ref);
    group_of.push_back({item.ref, FindGroupOfModel(catalogue, item.ref)});
  }
  Json groups = Json::array();
  Json visible = Json::array();
  for (const CatalogueGroup& group : catalogue.groups) {
    // Uses the number of groups converted so far as the index of this one, so it must run before
    // the group is added. For 2 groups the calls ask for index 0, index 1 and, after the loop,
    // index 2, which makes 3 lists.
    visible.push_back(GroupMembers(catalogue, static_cast<std::int32_t>(groups.size())));
    groups.push_back(GroupToJson(group));
  }
  // An index past the last group lists every item.
  visible.push_back(GroupMembers(catalogue, static_cast<std::int32_t>(groups.size())));
  // "group_of_ref_3" is asked even if no item has that ref, so the result also covers a search for
  // an absent model.
  return {{"item_refs", refs},
          {"has_all", catalogue.has_all},
          {"groups", groups},
          {"family_count", CountSeriesGroups(catalogue)},
          {"group_of_ref_3", FindGroupOfModel(catalogue, 3)},
          {"group_of", group_of},
          {"visible", visible},
          {"first_model", FirstModelOfCatalogue(catalogue)}};
}

Json RatioColour(const Json& input) {
  return {{"rgb", ColourToJson(ThrowRatioSpectralColor(JsonNumberAt(input, "tr")))}};
}

Json LogTicks(const Json& input) {
  const double low = JsonNumberAt(input, "lo");
  // "ticks" comes straight from the engine and "ticks_am" from the attribute manager's gadgets,
  // both for the same "lo" and "hi". They stay apart so that a case can check one against the
  // other.
  return {{"ticks", LogAxisTicks(low, JsonNumberAt(input, "hi"))},
          {"ticks_am", AmGadgetsL8("LogAxisTicks", input).at("ticks")}};
}

Json EvenTicks(const Json& input) {
  // The gadgets' answer is returned as it is, so its members are decided there and not in this
  // function.
  return AmGadgetsL8("EvenAxisTicks", input);
}

Json ScaleGraduation(const Json& input) {
  return AmGadgetsL8("TrScaleGraduation", input);
}

Json RatioText(const Json& input) {
  // Any style but the exact text "Gauge" is left to the gadgets, which get the whole input and can
  // read the style themselves. The gauge's own text needs just "tr".
  if (JsonTextAt(input, "style") != "Gauge") return AmGadgetsL8("FormatThrowRatio", input);
  return {{"text", FormatThrowRatio(JsonNumberAt(input, "tr"))}};
}

Json PictureRatio(const Json& input) {
  // Without this member the ratio is treated as on the sheet. The four numbers below are read in
  // either case, so the card needs them as well.
  const bool as_on_sheet = input.value("eight_five_as_sixteen_ten", true);
  const double ratio_h = JsonNumberAt(input, "ratio_h");
  const double ratio_v = JsonNumberAt(input, "ratio_v");
  const std::int32_t matrix_h = JsonIntegerAt(input, "matrix_h");
  const std::int32_t matrix_v = JsonIntegerAt(input, "matrix_v");
  if (!as_on_sheet) {
    // The card works with whole numbers, hence the counts. A matrix side of zero or less is raised
    // to 1: 0 by 1080 goes in as 1 by 1080. This answer has "text" alone.
    return {{"text", CardRatioText(NearestCount(ratio_h), NearestCount(ratio_v),
                                   std::max(matrix_h, 1), std::max(matrix_v, 1))}};
  }
  const std::string info = FormatImageRatio(matrix_h, matrix_v, ratio_h, ratio_v);
  // A dash in `info` stands for no ratio. "info" keeps it, while "text" becomes empty. "sheet" is
  // requested from the gadgets with the same input, so it is a separate result and not a copy of
  // "info".
  return {{"info", info},
          {"text", info == "-" ? "" : info},
          {"sheet", AmGadgetsL8("InfoSheetRatio", input).at("text")}};
}

Json MiddleRatio(const Json& input) {
  const double low = JsonNumberAt(input, "tr_min");
  return {{"value", LensWindowMidTr(low, JsonNumberAt(input, "tr_max"))}};
}

Json ComposeName(const Json& input) {
  // The database is built for this one call and belongs to `scratch`, which must live until the
  // name is composed. The ids are taken from `scratch` too, since they refer to the rows made
  // there.
  const ScratchDatabase scratch = MakeScratchDatabase(input);
  return AutoNameToJson(ComposeAutoName(*scratch.database, scratch.projector_id, scratch.lens_id));
}

Json SplitName(const Json& input) {
  return AutoNameToJson(SplitAutoName(JsonTextAt(input, "name")));
}

Json Rename(const Json& input) {
  const Json& fresh = input.at("fresh");
  // The input carries no model, so that member keeps its default. A missing "head" or "lens"
  // counts as empty.
  AutoName name;
  name.head = fresh.value("head", "");
  name.lens = fresh.value("lens", "");
  const std::string current = JsonTextAt(input, "current");
  const AutoRename rename = RenameWithAutoName(current, JsonTextAt(input, "remembered"), name);
  // A refused rename is answered with null instead of an object, which tells it apart from a
  // rename to an empty name.
  if (!rename.valid) return nullptr;
  return {{"name", rename.new_name}, {"remember", rename.remember}};
}

Json BrandGroups(const Json& input) {
  std::vector<CatalogueItem> items;
  // Converting to a vector first makes anything but a JSON array throw. The items keep their input
  // order on the way to the catalogue.
  for (const Json& item : input.at("items").get<std::vector<Json>>()) {
    items.push_back(CatalogueItemFromJson(item));
  }
  return BrandCatalogueToJson(BuildBrandCatalogue(std::move(items)));
}

Json SampleDefaultLumaGradient(const Json& input) {
  // Checked before anything is rendered: a case that brings other knots must fail instead of being
  // answered with the default gradient's colours.
  if (input.at("knots") != "LumaDefaultGradient") {
    throw std::runtime_error("C4D only renders its own default ramp");
  }
  const std::optional<GradientSample> sample = LumaDefaultGradient(JsonNumberAt(input, "t"));
  // The sample is empty if the gradient could not be evaluated, and both colours below are read
  // from it.
  if (!sample) throw std::runtime_error("the default Luma gradient could not be rendered");
  return {{"rgb", ColourToJson(sample->rgb)}, {"rgb_lut", ColourToJson(sample->rgb_lut)}};
}

Json LumaRange(const Json& input) {
  const double peak = JsonNumberAt(input, "peak_lux");
  const double low = JsonNumberAt(input, "min_lux");
  const double high = JsonNumberAt(input, "max_lux");
  // The flag comes first in this call, ahead of the peak and the two limits. All four inputs are
  // required, even the limits when the automatic range is on.
  const auto range = LumaDisplayRange(JsonFlagAt(input, "auto_range"), peak, low, high);
  return {{"range", {range.lo, range.hi}}};
}

Json LuxText(const Json& input) {
  return {{"text", FormatLux(JsonNumberAt(input, "lux"))}};
}

Json RefuseLuxStatistics(const Json&) {
  // The name stays in the table so that such a case fails with this reason and not as an unknown
  // function.
  throw std::runtime_error("not replayable: C4D has no lux statistics (the engine took Blender's)");
}

Json ReconcileSolo(const Json& input) {
  // The flags are passed on as JSON, unchecked here, and the answer comes from objects in a scene
  // rather than from a formula in this file.
  return {{"muted", ReconcileSoloOnNulls(input.at("solo"))}};
}

Json FreeGroupName(const Json& input) {
  const Json& taken = input.at("taken");
  return {{"text", UniqueGroupNameInScratchDocument(taken, JsonTextAt(input, "wanted"))}};
}

}  // namespace

Json ParityLevelL8(const std::string& name, const Json& input) {
  // The names are the ones that case files use, so an entry can change its function but not its
  // name without breaking cases. Several differ from the function they lead to, such as
  // "UniqueGroupName" and FreeGroupName.
  static constexpr Calculation kCalculations[] = {
      {"ThrowRatioSpectralColor", RatioColour},
      {"LogAxisTicks", LogTicks},
      {"EvenAxisTicks", EvenTicks},
      {"TrScaleGraduation", ScaleGraduation},
      {"FormatThrowRatio", RatioText},
      {"FormatImageRatio", PictureRatio},
      {"LensWindowMidTr", MiddleRatio},
      {"ComposeAutoName", ComposeName},
      {"SplitAutoName", SplitName},
      {"RenameWithAutoName", Rename},
      {"BuildBrandCatalogue", BrandGroups},
      {"ReconcileSolo", ReconcileSolo},
      {"UniqueGroupName", FreeGroupName},
      {"SampleGradient", SampleDefaultLumaGradient},
      {"LumaRange", LumaRange},
      {"FormatLux", LuxText},
      {"ComputeLuxStats", RefuseLuxStatistics},
  };
  return Calculate(kCalculations, "unknown L8 function ", name, input);
}

}  // namespace kavel
