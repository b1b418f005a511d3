/*
 * Reads a projector's catalogue choices, tells whether a menu entry fits its model, and resets
 * what depends on the lens. Frame and accessory choices are menu values that
 * DatabaseIdFromChoiceId turns into catalogue ids, whereas the lens parameter holds a catalogue id
 * directly. A null database is accepted throughout.
 */
#include "plugin/projector/parameters/choices.h"

#include <algorithm>

#include "engine/catalogue/accessories.h"
#include "engine/catalogue/queries.h"
#include "engine/placement/choice_ids.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {

ProjectorChoices ReadProjectorChoices(const host::BaseContainer& parameters) {
  const host::Vector colour = Get(parameters, PROJECTOR_BODY_COLOUR);
  return {.model = Get(parameters, PROJECTOR_MODEL),
          .lens = Get(parameters, PROJECTOR_LENS),
          .colour = {colour.x, colour.y, colour.z},
          .frame = Get(parameters, PROJECTOR_FRAME_CHOICE),
          .custom_frame = Get(parameters, PROJECTOR_LEGACY_CUSTOM_FRAME),
          .accessory = Get(parameters, PROJECTOR_ACCESSORY_CHOICE)};
}

bool IsCatalogueMenu(std::int32_t id) {
  return id == PROJECTOR_LENS.id || id == PROJECTOR_FRAME_CHOICE.id ||
         id == PROJECTOR_ACCESSORY_CHOICE.id;
}

bool ModelOffers(const host::BaseContainer& parameters, const ProjectorDatabase* database,
                 std::int32_t menu, std::int32_t choice) {
  const std::int32_t model = Get(parameters, PROJECTOR_MODEL);
  const bool lens = menu == PROJECTOR_LENS.id;
  // The plan of a model that the catalogue lacks stays as it is.
  if (lens && database != nullptr && database->FindProjector(model) == nullptr) return false;
  // The automatic lens, and frame or accessory choices with database id 0, need no catalogue
  // entry, so a custom projector has them too.
  const bool fixed = lens ? choice == kAutomaticLens : DatabaseIdFromChoiceId(choice) == 0;
  if (fixed || database == nullptr) return true;
  if (IsCustom(parameters)) return false;
  if (lens) return database->FindRelation(model, choice) != nullptr;
  const std::vector<AccessoryChoice> offered = DescribeAccessoryConflicts(
      *database, model, /*lens=*/0, /*frames=*/menu == PROJECTOR_FRAME_CHOICE.id);
  return std::ranges::count(offered, choice, &AccessoryChoice::Value) > 0;
}

bool ResetChoicesForLens(host::BaseContainer& parameters, const ProjectorDatabase* database,
                         bool clear_choices) {
  LensThrowClamp lens;
  if (database != nullptr && !IsCustom(parameters)) {
    // Asking for a ratio of 0 makes the clamp land on the lower end: a lens of 1.2 to 1.8 gives
    // 1.2.
    lens = ClampThrowRatioToLens(*database, Get(parameters, PROJECTOR_MODEL),
                                 Get(parameters, PROJECTOR_LENS), 0);
  }
  if (clear_choices) {
    // A frame choice without a catalogue id above 0 stays as it is.
    if (DatabaseIdFromChoiceId(Get(parameters, PROJECTOR_FRAME_CHOICE)) > 0) {
      Set(parameters, PROJECTOR_FRAME_CHOICE, kNoFrameChoice);
    }
    Set(parameters, PROJECTOR_ACCESSORY_CHOICE, 0);
    Set(parameters, PROJECTOR_QUAD_PIXEL, false);
  }
  // The clearing above has already happened, so false does not mean that the parameters are
  // untouched.
  if (!lens.RelationFound) return false;
  // Ratio and lens come from the same clamp result and are stored together, so that they match.
  Set(parameters, PROJECTOR_THROW_RATIO, lens.ThrowRatio);
  Set(parameters, PROJECTOR_LENS, lens.IdLens);
  return true;
}

}  // namespace kavel
