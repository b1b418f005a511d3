#include "plugin/projector/choices.h"

#include "engine/catalogue/queries.h"
#include "engine/placement/choice_ids.h"
#include "plugin/projector/parameters.h"

namespace kavel {

ProjectorChoices ReadProjectorChoices(const host::BaseContainer& parameters) {
  const host::Vector colour = parameters.GetVector(parameter::kBodyColour, {1, 1, 1});
  return {.model = parameters.GetInt32(parameter::kModel),
          .lens = parameters.GetInt32(parameter::kLens),
          .colour = {colour.x, colour.y, colour.z},
          .frame = parameters.GetInt32(parameter::kFrameChoice),
          .custom_frame = parameters.GetBool(parameter::kLegacyCustomFrame),
          .accessory = parameters.GetInt32(parameter::kAccessoryChoice)};
}

bool ResetChoicesForLens(host::BaseContainer& parameters, const ProjectorDatabase* database,
                         bool clear_choices) {
  LensThrowClamp lens;
  if (database != nullptr && parameters.GetInt32(parameter::kIsCustom) == 0) {
    lens = ClampThrowRatioToLens(*database, parameters.GetInt32(parameter::kModel),
                                 parameters.GetInt32(parameter::kLens), 0);
  }
  if (clear_choices) {
    if (DatabaseIdFromChoiceId(parameters.GetInt32(parameter::kFrameChoice)) > 0) {
      parameters.SetData(parameter::kFrameChoice, kNoFrameChoice);
    }
    parameters.SetData(parameter::kAccessoryChoice, 0);
    parameters.SetData(parameter::kQuadPixel, false);
  }
  if (!lens.RelationFound) return false;
  parameters.SetData(parameter::kThrowRatio, lens.ThrowRatio);
  parameters.SetData(parameter::kLens, lens.IdLens);
  return true;
}

}  // namespace kavel
