/*
 * Answers named calculations about projector labels: ratio texts and colours, scale ticks,
 * automatic names, and the groups of a brand's models. A request is looked up by name in two
 * constant tables, first the calculations that read the catalogue, which need a database, then
 * those that work from their JSON input alone. The chosen function reads its input members, calls
 * the engine and packs the answer as JSON. Single cases and bulk runs share the same helpers, so
 * one change can alter both. The sheet's ratio text is the exception to the engine calls: it is
 * requested from the gadget level.
 */
#include "calculations/display/projector_labels.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>
#include <vector>

#include "calculations/calculation.h"
#include "calculations/catalogue_calculation.h"
#include "calculations/optics/gadget_level.h"
#include "calculations/pictures/bitmap_json.h"
#include "engine/card/card_texts.h"
#include "engine/catalogue/brand_catalogue.h"
#include "engine/display/automatic_names.h"
#include "engine/display/colours.h"
#include "engine/display/image_ratio.h"
#include "engine/display/numbers.h"
#include "engine/display/scale_ticks.h"
#include "engine/math/counts.h"
#include "engine/optics/lens_windows.h"

namespace kavel {
namespace {

// "full" is worked out by the engine on each call, while the other three members are copied from
// the name.
Json AutoNameToJson(const AutoName& name) {
  return {{"head", name.head},
          {"model", name.model},
          {"lens", name.lens},
          {"full", AutoNameFull(name)}};
}

// [new name, name to remember], or null if the object keeps its name.
Json RenameWithAutoNameOptional(const std::string& current, const std::string& remembered,
                                const AutoName& fresh) {
  const AutoRename rename = RenameWithAutoName(current, remembered, fresh);
  // A refused rename becomes null instead of being left out, so that in a grid it still takes up
  // its row.
  return rename.valid ? Json::array({rename.new_name, rename.remember}) : Json();
}

// "ref" and "name" are read as required members. "series" and "lumens" may be missing and then
// become an empty text and 0.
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
  // Both lists follow the order of the catalogue's items. `group_of` holds pairs of a ref and its
  // group instead of an object keyed by ref, so a ref that occurs twice keeps both entries.
  Json refs = Json::array();
  Json group_of = Json::array();
  for (const CatalogueItem& item : catalogue.items) {
    refs.push_back(item.ref);
    group_of.push_back({item.ref, FindGroupOfModel(catalogue, item.ref)});
  }
  Json groups = Json::array();
  Json visible = Json::array();
  for (const CatalogueGroup& group : catalogue.groups) {
    // `groups` holds just the earlier groups at this point, so its size is the index of the
    // current one. Adding the group first would shift every list by one. With the extra list after
    // the loop, 3 groups give 4 entries in `visible`.
    visible.push_back(GroupMembers(catalogue, static_cast<std::int32_t>(groups.size())));
    groups.push_back(GroupToJson(group));
  }
  // An index past the last group lists every item.
  visible.push_back(GroupMembers(catalogue, static_cast<std::int32_t>(groups.size())));
  // The local lists are moved into the result, so `groups.size()` must not be needed after this
  // point. Ref 3 is asked for whether or not an item has it, which also shows the answer for an
  // absent model.
  return {{"item_refs", std::move(refs)},
          {"has_all", catalogue.has_all},
          {"groups", std::move(groups)},
          {"family_count", CountSeriesGroups(catalogue)},
          {"group_of_ref_3", FindGroupOfModel(catalogue, 3)},
          {"group_of", std::move(group_of)},
          {"visible", std::move(visible)},
          {"first_model", FirstModelOfCatalogue(catalogue)}};
}

Json SheetRatioText(double ratio_h, double ratio_v, std::int32_t matrix_h, std::int32_t matrix_v) {
  // The gadget level takes its input as JSON, so these member names must match the ones that
  // "InfoSheetRatio" reads.
  const Json request = {
      {"ratio_h", ratio_h}, {"ratio_v", ratio_v}, {"matrix_h", matrix_h}, {"matrix_v", matrix_v}};
  return AmGadgetsL8("InfoSheetRatio", request).at("text");
}

Json RatioColour(const Json& input) {
  return {{"rgb", ColourToJson(ThrowRatioSpectralColor(JsonNumberAt(input, "tr")))}};
}

Json LogTicks(const Json& input) {
  const double low = JsonNumberAt(input, "lo");
  return {{"ticks", LogAxisTicks(low, JsonNumberAt(input, "hi"))}};
}

Json GaugeText(const Json& input) {
  return {{"text", FormatThrowRatio(JsonNumberAt(input, "tr"))}};
}

Json PictureRatio(const Json& input) {
  const double ratio_h = JsonNumberAt(input, "ratio_h");
  const double ratio_v = JsonNumberAt(input, "ratio_v");
  const std::int32_t matrix_h = JsonIntegerAt(input, "matrix_h");
  const std::int32_t matrix_v = JsonIntegerAt(input, "matrix_v");
  const std::string info = FormatImageRatio(matrix_h, matrix_v, ratio_h, ratio_v);
  // "info" keeps the dash that stands for no ratio, while "text" turns it into an empty text.
  return {{"info", info}, {"text", info == "-" ? "" : info}};
}

Json MiddleRatio(const Json& input) {
  const double low = JsonNumberAt(input, "tr_min");
  return {{"value", LensWindowMidTr(low, JsonNumberAt(input, "tr_max"))}};
}

Json SplitName(const Json& input) {
  return AutoNameToJson(SplitAutoName(JsonTextAt(input, "name")));
}

Json Rename(const Json& input) {
  const Json& fresh = input.at("fresh");
  // The input has no model, so `model` keeps its default. A missing "head" or "lens" becomes an
  // empty text.
  const AutoName name = {.head = fresh.value("head", ""), .lens = fresh.value("lens", "")};
  const std::string current = JsonTextAt(input, "current");
  const Json names = RenameWithAutoNameOptional(current, JsonTextAt(input, "remembered"), name);
  // Must come before the indexing below, since null has no elements. A single case answers with
  // named members, a grid with the bare pair.
  if (names.is_null()) return nullptr;
  return {{"name", names[0]}, {"remember", names[1]}};
}

Json BrandGroups(const Json& input) {
  std::vector<CatalogueItem> items;
  // The conversion to a vector demands a JSON array and throws otherwise. A loop over the JSON
  // value itself would also accept an object or a single number.
  for (const Json& item : input.at("items").get<std::vector<Json>>()) {
    items.push_back(CatalogueItemFromJson(item));
  }
  return BrandCatalogueToJson(BuildBrandCatalogue(std::move(items)));
}

// As the data sheet, the test card and the gadget show [ratio_h, ratio_v, matrix_h, matrix_v].
Json ThreeRatioTexts(const Json& row) {
  const double ratio_h = row.at(0);
  const double ratio_v = row.at(1);
  const std::int32_t matrix_h = JsonInteger(row.at(2));
  const std::int32_t matrix_v = JsonInteger(row.at(3));
  // The card's ratio is cut towards zero first, so 16.4 by 9.6 is passed on as 16 by 9. The other
  // two texts receive the fractions. ModelLabels does not cut the ratio, so the two card texts can
  // differ for the same fractional input.
  return Json::array(
      {FormatImageRatio(matrix_h, matrix_v, ratio_h, ratio_v),
       RoundedCardRatioText(std::trunc(ratio_h), std::trunc(ratio_v), matrix_h, matrix_v),
       SheetRatioText(ratio_h, ratio_v, matrix_h, matrix_v)});
}

Json Grid(const Json& input) {
  Json grid;
  // Creating the lists up front gives an empty array, not a missing member, for a grid without
  // rows.
  for (const char* key : {"colours", "gauge", "mids", "log_ticks", "ratios", "renames", "splits"}) {
    grid[key] = Json::array();
  }
  // One entry goes into each list per ratio, so "colours" and "gauge" share the index of "trs".
  // "mids" and "log_ticks" follow "spans" in the same way.
  for (const double ratio : input.at("trs")) {
    grid["colours"].push_back(ColourToJson(ThrowRatioSpectralColor(ratio)));
    grid["gauge"].push_back(FormatThrowRatio(ratio));
  }
  for (const Json& span : input.at("spans")) {
    grid["mids"].push_back(LensWindowMidTr(span.at(0), span.at(1)));
    grid["log_ticks"].push_back(LogAxisTicks(span.at(0), span.at(1)));
  }
  for (const Json& row : input.at("ratios")) grid["ratios"].push_back(ThreeRatioTexts(row));
  for (const Json& row : input.at("renames")) {
    const std::string remembered = row.at(1);
    const AutoName fresh = {.head = row.at(2), .lens = row.at(3)};
    grid["renames"].push_back(RenameWithAutoNameOptional(row.at(0), remembered, fresh));
    // The split is of the remembered name, not the current one. Rows that share a remembered name
    // repeat the same split, which keeps "splits" in step with "renames".
    grid["splits"].push_back(AutoNameToJson(SplitAutoName(remembered)));
  }
  return grid;
}

Json ComposeName(const Json& input, const ProjectorDatabase& database) {
  const std::int32_t projector = JsonIntegerAt(input, "projector_id");
  return AutoNameToJson(ComposeAutoName(database, projector, JsonIntegerAt(input, "lens_id")));
}

Json NamesWithEveryLens(const ProjectorDatabase& database, std::int32_t projector) {
  // The stray ids come first and the projector's own lenses follow in the database's order. A
  // projector without lenses therefore still gets a name for each stray id.
  std::vector<std::int32_t> lenses = StrayIds();
  for (const LensRow* lens : database.LensesOfProjector(projector)) lenses.push_back(lens->IdLens);
  Json names = Json::array();
  for (const std::int32_t lens : lenses) {
    names.push_back(AutoNameToJson(ComposeAutoName(database, projector, lens)));
    // The name itself does not say which lens id was asked for, so the id is added to the entry
    // just pushed.
    names.back()["lens_id"] = lens;
  }
  return names;
}

Json ModelLabels(const ProjectorDatabase& database, const ProjectorRow& model) {
  // All three ratio texts start from the same stored ratio and matrix, so a difference between
  // them comes from the way each is formatted.
  const double ratio_h = model.ImageRatioH;
  const double ratio_v = model.ImageRatioV;
  return {{"id", model.IdProjector},
          {"brand", model.IdBrand},
          {"names", NamesWithEveryLens(database, model.IdProjector)},
          {"info_ratio", FormatImageRatio(model.MatrixH, model.MatrixV, ratio_h, ratio_v)},
          {"card_ratio", RoundedCardRatioText(ratio_h, ratio_v, model.MatrixH, model.MatrixV)},
          {"sheet_ratio", SheetRatioText(ratio_h, ratio_v, model.MatrixH, model.MatrixV)}};
}

Json ScanLabels(const Json&, const ProjectorDatabase& database) {
  Json scan = {{"projectors", Json::array()}, {"catalogues", Json::array()}};
  for (const ProjectorRow& model : database.Projectors()) {
    scan["projectors"].push_back(ModelLabels(database, model));
  }
  for (const std::int32_t brand : BrandProbes(database)) {
    // The catalogue's JSON does not contain the brand, so it is added afterwards. That has to
    // happen before the move, which gives the object's content away.
    Json catalogue = BrandCatalogueToJson(ListBrandProjectors(&database, brand, 0).catalogue);
    catalogue["brand"] = brand;
    scan["catalogues"].push_back(std::move(catalogue));
  }
  return scan;
}

}  // namespace

Json GeneratorHookL8(const std::string& name, const Json& input,
                     const ProjectorDatabase* database) {
  static constexpr CatalogueCalculation kOnCatalogue[] = {
      {"ComposeAutoName", ComposeName},
      {"DbScanPg", ScanLabels},
  };
  static constexpr Calculation kCalculations[] = {
      {"ThrowRatioSpectralColor", RatioColour},
      {"LogAxisTicks", LogTicks},
      {"FormatThrowRatio", GaugeText},
      {"FormatImageRatio", PictureRatio},
      {"LensWindowMidTr", MiddleRatio},
      {"SplitAutoName", SplitName},
      {"RenameWithAutoName", Rename},
      {"BuildBrandCatalogue", BrandGroups},
      {"GridPg", Grid},
  };
  // The catalogue's table is searched first, so a name in both tables would be answered from this
  // one. A null database is an error just for these names, and the check must precede the
  // dereference below. A name found in neither table ends in Calculate with the generator's own
  // message prefix.
  if (const CatalogueCalculation* found = FindByName(kOnCatalogue, name)) {
    if (database == nullptr) throw std::runtime_error(name + " needs a database");
    return found->answer(input, *database);
  }
  return Calculate(kCalculations, "generator: no L8 function ", name, input);
}

std::string RoundedCardRatioText(double ratio_h, double ratio_v, std::int32_t matrix_h,
                                 std::int32_t matrix_v) {
  // Raises a matrix side of zero or less to 1, so a matrix of 0 by 1080 is passed on as 1 by 1080.
  // The ratio gets no such lower limit here.
  return CardRatioText(NearestCount(ratio_h), NearestCount(ratio_v), std::max(matrix_h, 1),
                       std::max(matrix_v, 1));
}

}  // namespace kavel
