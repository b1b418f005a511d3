/*
 * Builds each menu from its fixed entries followed by the catalogue's choices, whose names already
 * mention any conflict with the lens.
 */
#include "engine/catalogue/accessory_menu.h"

#include "engine/catalogue/accessories.h"
#include "engine/placement/choice_ids.h"

namespace kavel {
namespace {

// `menu` arrives with the fixed entries and is appended to, so these stay on top, outside the
// sorting by name.
std::vector<LookupRow> WithCatalogue(std::vector<LookupRow> menu, const ProjectorDatabase* database,
                                     std::int32_t projector, std::int32_t lens, bool frames) {
  if (database == nullptr) return menu;
  for (const AccessoryChoice& choice :
       DescribeAccessoryConflicts(*database, projector, lens, frames)) {
    // Only the value and the display text go into the row, so a colliding entry can still be
    // chosen and is marked by its name alone.
    menu.push_back({choice.Value, choice.Name});
  }
  return menu;
}

}  // namespace

std::vector<LookupRow> FrameMenu(const ProjectorDatabase* database, std::int32_t projector,
                                 std::int32_t lens) {
  return WithCatalogue({{kNoFrameChoice, "No frame"}, {kCustomFrameChoice, "Custom frame"}},
                       database, projector, lens, /*frames=*/true);
}

std::vector<LookupRow> AccessoryMenu(const ProjectorDatabase* database, std::int32_t projector,
                                     std::int32_t lens) {
  return WithCatalogue({{kNoAccessoryChoice, "No accessory"}}, database, projector, lens,
                       /*frames=*/false);
}

}  // namespace kavel
