// The data sheets and picks of every model in the installed catalogue.
#include <algorithm>
#include <vector>

#include "calculations/catalogue/spec_sheet_json.h"
#include "calculations/catalogue_calculation.h"
#include "calculations/optics/gadget_level.h"
#include "engine/catalogue/queries.h"
#include "engine/search/pick.h"

namespace kavel {
namespace {

using Lenses = std::vector<const LensRow*>;

// The result is read by position: chip and lamp through "ParseId", then chip and lamp through
// "SpecParseId".
Json ForeignKeys(const ProjectorDatabase& database, const ProjectorRow& model) {
  const Json chip = {{"text", model.IdChipTechnology}};
  const Json lamp = {{"text", model.IdLampType}};
  return {AmGadgetsL12("ParseId", chip, &database), AmGadgetsL12("ParseId", lamp, &database),
          GeneratorHookL12("SpecParseId", chip, &database),
          GeneratorHookL12("SpecParseId", lamp, &database)};
}

Json Windows(const ProjectorDatabase& database, std::int32_t projector, const Lenses& lenses) {
  Json windows = Json::array();
  for (const LensRow* lens : lenses) {
    // The dereference relies on `lenses` being the list that LensesOfProjector gave for this same
    // projector, which ModelToJson ensures.
    const RelationRow& relation = *database.FindRelation(projector, lens->IdLens);
    const Json ratios = {{"commercial_ratio_min", relation.CommercialRatioMin},
                         {"commercial_ratio_max", relation.CommercialRatioMax}};
    // Each row holds the lens id, the two ratios as stored, and the window computed from them.
    windows.push_back({lens->IdLens, relation.CommercialRatioMin, relation.CommercialRatioMax,
                       GeneratorHookL12("CommercialWindow", ratios, &database)});
  }
  return windows;
}

// Without a lens, with each that fits, and with the first that does not.
Json Picks(const ProjectorDatabase& database, std::int32_t projector, const Lenses& lenses) {
  Json picks = Json::array();
  const auto add = [&](std::int32_t lens) {
    picks.push_back(PickForProjector(database, projector, lens));
  };
  add(0);
  for (const LensRow* lens : lenses) add(lens->IdLens);
  // Looks for the first lens in table order that has no relation to this projector. If every lens
  // fits, no such pick is added.
  const auto misfit = std::ranges::find_if(database.Lenses(), [&](const LensRow& lens) {
    return database.FindRelation(projector, lens.IdLens) == nullptr;
  });
  // An id of 0 would only repeat the pick without a lens, and a negative one is skipped as well.
  if (misfit != database.Lenses().end() && misfit->IdLens > 0) add(misfit->IdLens);
  return picks;
}

// Without a lens, with each lens and quad pixels, then with the first lens in each frame.
Json Sheets(const ProjectorDatabase& database, std::int32_t projector, const Lenses& lenses) {
  Json sheets = Json::array();
  const auto add = [&](const SheetSubject& subject) {
    sheets.push_back(SpecSheetRecord(database, subject));
  };
  // The members left out keep their defaults: no lens, no quad pixels and no frame.
  add({projector});
  for (const LensRow* lens : lenses) add({projector, lens->IdLens, true});
  // Without lenses this is 0, so the frame sheets below are still made, just without a lens.
  const std::int32_t first = lenses.empty() ? 0 : lenses.front()->IdLens;
  // Here -1 is the custom frame. With two lenses and three offered accessories the list has 1 + 2
  // + 1 + 3 = 7 sheets.
  add({projector, first, false, -1});
  for (const ProjectorAccessoryRow* offer : database.ProjectorAccessoriesOf(projector)) {
    add({projector, first, false, offer->IdAccessory});
  }
  return sheets;
}

// Gathers one model's results. "lumens" passes the four figures through JSON and the named
// calculation, while "report_lumens" hands the row straight to NormalLumens, so both routes are on
// record.
Json ModelToJson(const ProjectorDatabase& database, const ProjectorRow& model) {
  const std::int32_t id = model.IdProjector;
  const Json figures = {{"lumens_normal_iso", model.LumensNormalISO},
                        {"lumens_normal_ansi", model.LumensNormalANSI},
                        {"lumens_eco_iso", model.LumensEcoISO},
                        {"lumens_eco_ansi", model.LumensEcoANSI}};
  const LensPick default_lens = DefaultLensForProjector(database, id);
  // Fetched once and shared by the three sweeps below, so windows, picks and sheets follow the
  // same lens order.
  const Lenses lenses = database.LensesOfProjector(id);
  return {{"id", id},
          {"chip_text", model.IdChipTechnology},
          {"lamp_text", model.IdLampType},
          {"lumens", GeneratorHookL12("PublishedLumens", figures, &database)},
          {"report_lumens", NormalLumens(model)},
          {"fk", ForeignKeys(database, model)},
          {"catalog", {default_lens.id, default_lens.throw_ratio}},
          {"windows", Windows(database, id, lenses)},
          {"picks", Picks(database, id, lenses)},
          {"sheets", Sheets(database, id, lenses)}};
}

}  // namespace

Json ScanSharedCatalogue() {
  // Throws if no catalogue is installed. The pointer is held for the whole sweep, since the
  // helpers get only references to the catalogue.
  const auto database = RequireSharedCatalogue("the shared database is not loaded");
  Json result = {{"brands", GeneratorHookL12("Brands", Json::object(), database.get())},
                 {"models", Json::array()}};
  for (const ProjectorRow& model : database->Projectors()) {
    result["models"].push_back(ModelToJson(*database, model));
  }
  // Adds the sheet and the pick of an id outside the catalogue, in that order, to record how a
  // model that is not found is handled.
  result["unknown_model"] = {SpecSheetRecord(*database, {kUnknownId}),
                             PickForProjector(*database, kUnknownId, 0)};
  return result;
}

}  // namespace kavel
