/*
 * Builds the catalogue of one brand, then selects the group that holds the given model and lists
 * that group's members.
 */
#include "engine/settings/brand_projectors.h"

namespace kavel {

void BrandProjectors::SelectGroup(std::int32_t group) {
  selected_group = group;
  members = GroupMembers(catalogue, group);
}

BrandProjectors ListBrandProjectors(const ProjectorDatabase* database, std::int32_t brand,
                                    std::int32_t model) {
  BrandProjectors projectors;
  projectors.selected_model = model;
  // The model stays selected even without a database to list.
  if (database == nullptr) return projectors;
  projectors.catalogue = BuildBrandCatalogueFromDatabase(*database, brand);
  projectors.SelectGroup(FindGroupOfModel(projectors.catalogue, model));
  return projectors;
}

}  // namespace kavel
