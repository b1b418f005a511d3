// One brand's projectors, grouped as the configuration panel lists them: an "All" group first, then
// one group per series and one per model without a series. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

struct CatalogueItem {
  std::int32_t ref = 0;  // projector id
  std::string name;
  std::string series;  // empty if the model is not part of a series
  double lumens = 0;
};

struct CatalogueGroup {
  std::string label;
  std::string short_label;  // series name without the part common to all series
  bool from_series = false;
  double lumens = 0;                // of its brightest model; 0 for "All"
  std::vector<std::int32_t> items;  // indices into the catalogue's items
};

struct BrandCatalogue {
  std::vector<CatalogueItem> items;    // brightest first
  std::vector<CatalogueGroup> groups;  // empty if the models form a flat list
  bool has_all = false;                // the first group is the "All" group
};

BrandCatalogue BuildBrandCatalogue(std::vector<CatalogueItem> items);
// Empty for a brand id of 0 or less.
BrandCatalogue BuildBrandCatalogueFromDatabase(const ProjectorDatabase& database,
                                               std::int32_t brand);

std::int32_t CountSeriesGroups(const BrandCatalogue& catalogue);
// Returns the first group other than "All" that contains the projector, or 0 if there is none.
std::int32_t FindGroupOfModel(const BrandCatalogue& catalogue, std::int32_t ref);
// Returns the items of a group, or all items if there is no such group.
std::vector<std::int32_t> GroupMembers(const BrandCatalogue& catalogue, std::int32_t group);
// Returns the projector to show initially, or 0 for an empty catalogue.
std::int32_t FirstModelOfCatalogue(const BrandCatalogue& catalogue);

// A brand's catalogue together with the current selection.
struct BrandProjectors {
  BrandCatalogue catalogue;
  std::int32_t selected_group = 0;
  std::int32_t selected_model = 0;    // projector id; 0 for none
  std::vector<std::int32_t> members;  // item indices of the selected group

  void SelectGroup(std::int32_t group);
};

// Selects the group that contains `model`. Empty if `database` is null or `brand` is 0 or less.
BrandProjectors ListBrandProjectors(const ProjectorDatabase* database, std::int32_t brand,
                                    std::int32_t model);

}  // namespace kavel
