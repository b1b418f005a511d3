// The projectors of one brand in groups, as the configuration panel lists them: one group for each
// series, single models by themselves, and an "All" group in front. Safe on any thread.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

struct CatalogueItem {
  std::int32_t ref = 0;  // the projector's id
  std::string name;
  std::string series;  // empty when it belongs to none
  double lumens = 0;
};

struct CatalogueGroup {
  std::string label;
  std::string short_label;  // a series without what the names of all series share
  bool from_series = false;
  double lumens = 0;                // of its brightest model; 0 for "All"
  std::vector<std::int32_t> items;  // positions in the catalogue's items
};

struct BrandCatalogue {
  std::vector<CatalogueItem> items;    // brightest first
  std::vector<CatalogueGroup> groups;  // none when the models make one flat list
  bool has_all = false;                // the first group is the "All" group
};

BrandCatalogue BuildBrandCatalogue(std::vector<CatalogueItem> items);
// Empty for a brand id of 0 or less.
BrandCatalogue BuildBrandCatalogueFromDatabase(const ProjectorDatabase& database,
                                               std::int32_t brand);

std::int32_t CountSeriesGroups(const BrandCatalogue& catalogue);
// The first group that holds the projector, not counting "All"; 0 when there is none.
std::int32_t FindGroupOfModel(const BrandCatalogue& catalogue, std::int32_t ref);
// The items of a group; all items when there is no such group.
std::vector<std::int32_t> GroupMembers(const BrandCatalogue& catalogue, std::int32_t group);
// The projector to show at first; 0 for an empty catalogue.
std::int32_t FirstModelOfCatalogue(const BrandCatalogue& catalogue);

// The list with what is selected in it.
struct BrandProjectors {
  BrandCatalogue catalogue;
  std::int32_t selected_group = 0;
  std::int32_t selected_model = 0;    // a projector's id; 0 for none
  std::vector<std::int32_t> members;  // of the selected group, as positions in the items

  void SelectGroup(std::int32_t group);
};

// Selects the group of `model`. Empty without a catalogue and for a brand of 0 or less.
BrandProjectors ListBrandProjectors(const ProjectorDatabase* database, std::int32_t brand,
                                    std::int32_t model);

}  // namespace kavel
