/*
 * Reads a projector's accessories from the catalogue query and turns each numeric conflict type
 * into the word shown beside the accessory.
 */
#include "engine/search/accessory_conflicts.h"

#include "engine/catalogue/queries.h"

namespace kavel {
namespace {

// A type other than the two tested gives an empty word, so the accessory stays listed without one.
const char* ConflictLabel(std::int32_t type) {
  if (type == kShadowed) return "Shadow";
  return type == kCollides ? "Collides" : "";
}

}  // namespace

std::vector<LabelledAccessory> ListAccessoriesWithConflicts(const ProjectorDatabase& database,
                                                            std::int32_t projector,
                                                            std::int32_t lens) {
  std::vector<LabelledAccessory> accessories;
  for (const AccessoryConflict& entry : AccessoryConflictsOf(database, projector, lens)) {
    accessories.push_back({entry.IdAccessory, ConflictLabel(entry.ConflictType)});
  }
  return accessories;
}

}  // namespace kavel
