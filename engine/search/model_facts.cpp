/*
 * Resolves the ids in a model's row to the labels of the rows they refer to. The six label readers
 * share the signature of ModelText, so the field table can hold their addresses and call them
 * without knowing which label they fetch. The last two functions compose display names and are
 * called directly.
 */
#include "engine/search/model_facts.h"

#include "engine/catalogue/labels.h"

namespace kavel {

std::string BrandLabelOf(const ProjectorDatabase& database, const ProjectorRow& model) {
  return LabelOf(database.FindBrand(model.IdBrand));
}

std::string SeriesLabelOf(const ProjectorDatabase& database, const ProjectorRow& model) {
  return LabelOf(database.FindSerie(model.IdSerie));
}

std::string ChipLabelOf(const ProjectorDatabase& database, const ProjectorRow& model) {
  // The chip and lamp ids pass through SpecParseId before the lookup; the other four ids are used
  // as stored.
  return LabelOf(database.FindChipTechnology(SpecParseId(model.IdChipTechnology)));
}

std::string LampLabelOf(const ProjectorDatabase& database, const ProjectorRow& model) {
  return LabelOf(database.FindLampType(SpecParseId(model.IdLampType)));
}

std::string ChassisLabelOf(const ProjectorDatabase& database, const ProjectorRow& model) {
  return LabelOf(database.FindChassisColor(model.IdChassisColor));
}

std::string MountLabelOf(const ProjectorDatabase& database, const ProjectorRow& model) {
  return LabelOf(database.FindLensMounting(model.IdLensMounting));
}

std::string WithBrandLabel(const ProjectorDatabase& database, const ProjectorRow& model,
                           const std::string& text) {
  const std::string brand = BrandLabelOf(database, model);
  return brand.empty() || text.empty() ? text : brand + " - " + text;
}

std::string LensNameOf(const LensRow& lens) {
  return LabelOr(lens.Label, lens.Ref, "Lens");
}

}  // namespace kavel
