/*
 * Reads a projector's catalogue choices into a plain struct, and brings the dependent parameters
 * in line after a lens change. The reset looks the lens up first, then clears choices if asked,
 * and writes the throw ratio and the lens last.
 */
#include "plugin/projector/choices.h"

#include "engine/catalogue/queries.h"
#include "engine/placement/choice_ids.h"
#include "plugin/projector/parameters.h"

namespace kavel {

ProjectorChoices ReadProjectorChoices(const host::BaseContainer& parameters) {
  const host::Vector colour = parameters.GetVector(PROJECTOR_BODY_COLOUR, {1, 1, 1});
  return {.model = parameters.GetInt32(PROJECTOR_MODEL),
          .lens = parameters.GetInt32(PROJECTOR_LENS),
          .colour = {colour.x, colour.y, colour.z},
          .frame = parameters.GetInt32(PROJECTOR_FRAME_CHOICE),
          .custom_frame = parameters.GetBool(PROJECTOR_LEGACY_CUSTOM_FRAME),
          .accessory = parameters.GetInt32(PROJECTOR_ACCESSORY_CHOICE)};
}

bool ResetChoicesForLens(host::BaseContainer& parameters, const ProjectorDatabase* database,
                         bool clear_choices) {
  LensThrowClamp lens;
  if (database != nullptr && parameters.GetInt32(PROJECTOR_IS_CUSTOM) == 0) {
    // A requested ratio of 0 lies below a lens's range, so clamping it gives the lower end.
    lens = ClampThrowRatioToLens(*database, parameters.GetInt32(PROJECTOR_MODEL),
                                 parameters.GetInt32(PROJECTOR_LENS), 0);
  }
  if (clear_choices) {
    // A choice that does not map to a positive database id stays as it is.
    if (DatabaseIdFromChoiceId(parameters.GetInt32(PROJECTOR_FRAME_CHOICE)) > 0) {
      parameters.SetData(PROJECTOR_FRAME_CHOICE, kNoFrameChoice);
    }
    parameters.SetData(PROJECTOR_ACCESSORY_CHOICE, 0);
    parameters.SetData(PROJECTOR_QUAD_PIXEL, false);
  }
  // The choices above are cleared even when this returns false; only the ratio and the lens stay
  // untouched.
  if (!lens.RelationFound) return false;
  parameters.SetData(PROJECTOR_THROW_RATIO, lens.ThrowRatio);
  parameters.SetData(PROJECTOR_LENS, lens.IdLens);
  return true;
}

}  // namespace kavel
