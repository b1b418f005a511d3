// The accessories of a projector, each with a word for its conflict with a lens. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

struct LabelledAccessory {
  std::int32_t accessory = 0;
  std::string conflict;  // "Shadow", "Collides" or empty
};

// One entry for each of AccessoryConflictsOf, in its order.
std::vector<LabelledAccessory> ListAccessoriesWithConflicts(const ProjectorDatabase& database,
                                                            std::int32_t projector,
                                                            std::int32_t lens);

}  // namespace kavel
