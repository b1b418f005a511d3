// The projectors of a brand as the configuration panel holds them: their groups, and what is
// selected. Plain values.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/brand_catalogue.h"

namespace kavel {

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
