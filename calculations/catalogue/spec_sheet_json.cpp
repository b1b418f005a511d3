/*
 * Turns a catalogue model into the texts of its data sheets and replays what picking it does to a
 * projector's parameters. InfoTab and Pick each fill a temporary parameter container, let the
 * plugin's own functions change it, and read the outcome back. SpecSheetRecord runs InfoTab first,
 * then extends the same request for the info sheet and the card, and takes its single facts from
 * the InfoTab texts. GeneratorHookL12 offers the calculations by name, some of which need no
 * catalogue.
 */
#include "calculations/catalogue/spec_sheet_json.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <utility>

#include "calculations/calculation.h"
#include "calculations/catalogue_calculation.h"
#include "calculations/optics/gadget_level.h"
#include "engine/catalogue/queries.h"
#include "engine/catalogue/ratio_span.h"
#include "engine/placement/choice_ids.h"
#include "plugin/projector/optics/spec_parameters.h"
#include "plugin/projector/parameters/choices.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

// An absent figure becomes -1 before NormalLumens chooses among the four, so the input may carry
// just some of them.
Json PublishedLumens(const Json& input) {
  return NormalLumens({.LumensNormalISO = input.value("lumens_normal_iso", -1.0),
                       .LumensNormalANSI = input.value("lumens_normal_ansi", -1.0),
                       .LumensEcoISO = input.value("lumens_eco_iso", -1.0),
                       .LumensEcoANSI = input.value("lumens_eco_ansi", -1.0)});
}

Json CommercialWindow(const Json& input) {
  const double minimum = JsonNumberAt(input, "commercial_ratio_min");
  const RatioSpan window = OrderedRatioSpan(minimum, JsonNumberAt(input, "commercial_ratio_max"));
  return {{"lo", window.low}, {"hi", window.high}};
}

Json ParsedId(const Json& input) {
  return SpecParseId(JsonTextAt(input, "text"));
}

// "ids" and "labels" are parallel arrays: the same index belongs to the same brand.
Json BrandMenu(const Json&, const ProjectorDatabase& database) {
  Json result = {{"ids", Json::array()}, {"labels", Json::array()}};
  for (const LookupRow& brand : Brands(database)) {
    result["ids"].push_back(brand.Id);
    result["labels"].push_back(brand.Label);
  }
  return result;
}

Json InfoTab(const Json& input, const ProjectorDatabase& database) {
  host::BaseContainer data;
  const bool custom = input.value("custom", false);
  // "custom" changes only the kind. The projector id is still written, and so still required.
  Set(data, PROJECTOR_KIND, custom ? ProjectorKind::kCustom : ProjectorKind::kDatabase);
  Set(data, PROJECTOR_MODEL, JsonIntegerAt(input, "id_projector"));
  Set(data, PROJECTOR_LENS, JsonIntegerOr(input, "id_lens", 0));
  Set(data, PROJECTOR_QUAD_PIXEL, input.value("quad_pixel", false));
  // This call writes the sheet texts into the container, so the parameters above must be set
  // before it and the texts read after it.
  WriteSpecSheetParameters(data, &database);
  Json texts;
  for (const SpecParameter& row : kSpecParameters) {
    // The key is the parameter id in decimal. InfoTabText builds the same key to find a text
    // again.
    texts[std::to_string(row.param.id)] = Get(data, row.param).Utf8();
  }
  return texts;
}

Json SpecCard(const Json& input, const ProjectorDatabase& database) {
  const std::int32_t projector = JsonIntegerAt(input, "id_projector");
  Json cells = Json::array();
  // "frame" is a choice id, not an accessory id. SpecSheetRecord converts with FrameChoiceOf
  // before it calls this.
  for (const auto& row : SpecSheetRows(&database, projector, JsonIntegerOr(input, "frame", 0))) {
    cells.push_back(Json::array({row.label, row.value}));
  }
  // Must be read before `cells` is moved into the result.
  const bool found = !cells.empty();
  return {{"found", found}, {"cells", std::move(cells)}};
}

// The projector starts with a frame, an accessory and quad pixels, for the pick to clear.
Json Pick(const Json& input, const ProjectorDatabase& database) {
  host::BaseContainer data;
  Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
  Set(data, PROJECTOR_MODEL, JsonIntegerAt(input, "id_projector"));
  Set(data, PROJECTOR_LENS, JsonIntegerOr(input, "current_lens_id", 0));
  // The starting ratio is a recognisable value: if "tr_after" still shows it, the pick left the
  // ratio alone.
  Set(data, PROJECTOR_THROW_RATIO, input.value("current_tr", 1.234));
  // The fallback 7 is a database id and is converted, while a "frame" from the input is taken as a
  // choice id already.
  Set(data, PROJECTOR_FRAME_CHOICE, JsonIntegerOr(input, "frame", ChoiceIdFromDatabaseId(7)));
  Set(data, PROJECTOR_ACCESSORY_CHOICE, ChoiceIdFromDatabaseId(8));
  Set(data, PROJECTOR_QUAD_PIXEL, true);

  // Changes `data` in place, so everything reported below has to be read after this call.
  const bool has_relation = ResetChoicesForLens(data, &database, /*clear_choices=*/true);
  const ProjectorChoices after = ReadProjectorChoices(data);
  const double throw_ratio = Get(data, PROJECTOR_THROW_RATIO);
  // "throw_ratio" is 0 when the lens has no relation to the projector, whereas "tr_after" gives
  // the parameter as it stands. "reset_frame" accepts any choice without a positive database id,
  // but "reset_accessory" requires exactly 0.
  return {{"has_projector", FillSettingsFromDatabase(&database, after) != nullptr},
          {"has_relation", has_relation},
          {"lens_id", after.lens},
          {"throw_ratio", has_relation ? throw_ratio : 0},
          {"tr_after", throw_ratio},
          {"frame_after", after.frame},
          {"reset_frame", DatabaseIdFromChoiceId(after.frame) <= 0},
          {"reset_accessory", after.accessory == 0},
          {"quad_pixel_off", !Get(data, PROJECTOR_QUAD_PIXEL)}};
}

// The placeholder of an unknown value reads as empty.
std::string InfoTabText(const Json& info_tab, std::string SpecSheetTexts::* text) {
  // Finds the parameter whose row points to the same member of SpecSheetTexts. `text` must
  // therefore be a member that kSpecParameters lists.
  const SpecParameter* row = std::ranges::find(kSpecParameters, text, &SpecParameter::text);
  const std::string value = JsonTextAt(info_tab, std::to_string(row->param.id).c_str());
  return value == "-" ? "" : value;
}

void AddMatrices(Json& record, const std::string& text) {
  int width = 0;
  int height = 0;
  int shifted_width = 0;
  int shifted_height = 0;
  // "1920 x 1080 -> 3840 x 2160" reads four numbers and fills both matrices. "1920 x 1080" reads
  // two and leaves the shifted pair at 0. An empty text reads none.
  const int read = std::sscanf(text.c_str(), "%d x %d -> %d x %d", &width, &height, &shifted_width,
                               &shifted_height);
  // A width counts only if its height was read too: "1920" alone gives 0 and 0. The heights need
  // no test, because each stays 0 until its own number is read.
  record["matrix_h"] = read >= 2 ? width : 0;
  record["matrix_v"] = height;
  record["xpr_matrix_h"] = read == 4 ? shifted_width : 0;
  record["xpr_matrix_v"] = shifted_height;
}

// Maps -1 to the custom frame, and 0 or any other negative number to no frame. A positive
// accessory id becomes its choice id.
std::int32_t FrameChoiceOf(std::int32_t frame_ref) {
  if (frame_ref == -1) return kCustomFrameChoice;
  return frame_ref < 1 ? kNoFrameChoice : ChoiceIdFromDatabaseId(frame_ref);
}

}  // namespace

Json GeneratorHookL12(const std::string& name, const Json& input,
                      const ProjectorDatabase* database) {
  static constexpr Calculation kCalculations[] = {
      {"PublishedLumens", PublishedLumens},
      {"CommercialWindow", CommercialWindow},
      {"SpecParseId", ParsedId},
  };
  static constexpr CatalogueCalculation kOnCatalogue[] = {
      {"Brands", BrandMenu},
      {"InfoTab", InfoTab},
      {"SpecCard", SpecCard},
      {"Pick", Pick},
  };
  // These names are tried first so that they work with a null catalogue. With a null catalogue, an
  // unknown name is therefore refused for the missing database, not as unknown.
  if (const Calculation* found = FindByName(kCalculations, name)) return found->answer(input);
  if (database == nullptr) throw std::runtime_error("generator: L12 " + name + " needs a database");
  return Calculate(kOnCatalogue, "generator: no L12 function ", name, input, *database);
}

Json SpecSheetRecord(const ProjectorDatabase& database, const SheetSubject& subject) {
  Json request = {{"id_projector", subject.projector},
                  {"id_lens", subject.lens},
                  {"quad_pixel", subject.quad_pixel}};
  Json info_tab = InfoTab(request, database);
  request.update({{"frame_ref", subject.frame_ref}, {"loss_shown", true}, {"live_tr", 1.5}});
  Json sheet = AmGadgetsL12("InfoSheet", request, &database);
  // Added after the info sheet was made, so only the card's request carries it. The sheet gets the
  // accessory id as "frame_ref"; the card needs the choice id.
  request["frame"] = FrameChoiceOf(subject.frame_ref);

  using Texts = SpecSheetTexts;
  // Reads `info_tab` by reference, so that object may be moved into the record only after the last
  // use of `text`.
  const auto text = [&](std::string Texts::* member) { return InfoTabText(info_tab, member); };
  Json record = {
      {"card", SpecCard(request, database)},
      {"has_projector", !sheet.at("sections").empty()},
      {"brand", text(&Texts::brand)},
      {"model", text(&Texts::model)},
      {"ref", text(&Texts::reference)},
      {"chip_technology", text(&Texts::chip_technology)},
      {"lamp_type", text(&Texts::lamp_type)},
      {"has_quad_pixel_drive", text(&Texts::quad_pixel_drive) == "Yes"},
      {"chassis_color", text(&Texts::chassis_colour)},
      {"lens_mounting", text(&Texts::lens_mounting)},
      {"has_lens", !text(&Texts::lens_name).empty() || !text(&Texts::lens_reference).empty()},
      {"lens_name", text(&Texts::lens_name)},
      {"lens_type", text(&Texts::lens_type)}};
  AddMatrices(record, text(&Texts::matrix));
  record["info_tab"] = std::move(info_tab);
  record["sheet"] = std::move(sheet);
  return record;
}

// Gives no frame and no ratio, so Pick starts from its own fallbacks for both.
Json PickForProjector(const ProjectorDatabase& database, std::int32_t projector,
                      std::int32_t current_lens) {
  return Pick({{"id_projector", projector}, {"current_lens_id", current_lens}}, database);
}

}  // namespace kavel
