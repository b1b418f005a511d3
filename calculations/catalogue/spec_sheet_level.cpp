// Level L12: the brand menu, a model's data sheets and its default lens. Most of its cases bring
// their own catalogue.
#include <memory>
#include <stdexcept>
#include <utility>

#include "calculations/calculation.h"
#include "calculations/catalogue/spec_sheet_json.h"
#include "calculations/catalogue_calculation.h"
#include "calculations/levels.h"
#include "calculations/optics/gadget_level.h"
#include "engine/catalogue/queries.h"
#include "engine/search/pick.h"

namespace kavel {
namespace {

// "lumens" may draw on all four figures of the input. "report_lumens" gets only the two normal
// ones, and the eco figures keep the defaults of ProjectorRow.
Json PublishedLumens(const Json& input) {
  const Json lumens = GeneratorHookL12("PublishedLumens", input, nullptr);
  const ProjectorRow model = {.LumensNormalISO = input.value("lumens_normal_iso", -1.0),
                              .LumensNormalANSI = input.value("lumens_normal_ansi", -1.0)};
  return {{"lumens", lumens}, {"report_lumens", NormalLumens(model)}};
}

// The null catalogue is allowed because "CommercialWindow" is among the names that
// GeneratorHookL12 answers without one.
Json CommercialWindowOf(const Json& input) {
  return GeneratorHookL12("CommercialWindow", input, nullptr);
}

// Parses the same text in two ways and returns both ids side by side, so that a difference shows.
Json ParseForeignKey(const Json& input) {
  const Json id = AmGadgetsL12("ParseId", input, nullptr);
  return {{"id", id}, {"id_spec_card", GeneratorHookL12("SpecParseId", input, nullptr)}};
}

Json DbScan(const Json&) {
  return ScanSharedCatalogue();
}

// Consecutive cases usually carry the same catalogue, so the last one that loaded is kept. The
// reference is valid until the next call.
const ProjectorDatabase& CaseCatalogue(const Json& tables) {
  struct CaseCatalogueCache {
    std::string text;
    std::shared_ptr<const ProjectorDatabase> database;
  };
  static CaseCatalogueCache cache;

  // The whole serialised text is the key, so any change in the tables loads a new catalogue. A
  // dump is never empty, so the first call always loads and `cache.database` is set before it is
  // dereferenced.
  std::string text = tables.dump();
  if (text != cache.text) {
    const std::shared_ptr<ProjectorDatabase> database = MakeSharedProjectorDatabase({});
    std::string error;
    // Throws before the cache is assigned, so a catalogue that fails to load leaves the previous
    // one in place.
    if (!database->LoadFromJson(text, &error)) throw std::runtime_error("database: " + error);
    cache = {std::move(text), database};
  }
  return *cache.database;
}

Json BrandsForMenu(const Json& input, const ProjectorDatabase& database) {
  return GeneratorHookL12("Brands", input, &database);
}

// "tr_min" carries the throw ratio that comes with the picked lens.
Json DefaultLens(const Json& input, const ProjectorDatabase& database) {
  const LensPick lens = DefaultLensForProjector(database, JsonIntegerAt(input, "id_projector"));
  return {{"id_lens", lens.id}, {"tr_min", lens.throw_ratio}};
}

Json OnProjectorPicked(const Json& input, const ProjectorDatabase& database) {
  const std::int32_t projector = JsonIntegerAt(input, "id_projector");
  return PickForProjector(database, projector, JsonIntegerOr(input, "current_lens_id", 0));
}

// The subject's frame keeps its default 0, so these sheets show the model without a frame.
Json SpecSheetOf(const Json& input, const ProjectorDatabase& database) {
  return SpecSheetRecord(database, {.projector = JsonIntegerAt(input, "id_projector"),
                                    .lens = JsonIntegerOr(input, "id_lens", 0),
                                    .quad_pixel = input.value("quad_pixel", false)});
}

}  // namespace

Json ParityLevelL12(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"PublishedLumens", PublishedLumens},
      {"CommercialWindowOf", CommercialWindowOf},
      {"ParseForeignKey", ParseForeignKey},
      {"DbScan", DbScan},
  };
  static constexpr CatalogueCalculation kOnCatalogue[] = {
      {"BrandsForMenu", BrandsForMenu},
      {"DefaultLensForProjector", DefaultLens},
      {"OnProjectorPicked", OnProjectorPicked},
      {"SpecSheetOf", SpecSheetOf},
  };
  // Names that need no catalogue are looked up first, so their cases may omit "database".
  if (const Calculation* found = FindByName(kCalculations, name)) return found->answer(input);
  if (!input.contains("database")) {
    throw std::runtime_error(name + ": the case carries no database");
  }
  // The catalogue is loaded as an argument, before the name is looked up. For an unknown name with
  // a broken catalogue, the loading error is the one thrown.
  return Calculate(kOnCatalogue, "unknown or Blender-only function: ", name, input,
                   CaseCatalogue(input["database"]));
}

}  // namespace kavel
