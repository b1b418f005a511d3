// Fills a projector's settings from the catalogue. Safe on any thread.
//
// What a model with its lens comes to is worked out once and stays with the catalogue; settings
// filled later for the same model copy it and share its meshes.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/catalogue/projector_database.h"
#include "engine/settings/projector_settings.h"

namespace kavel {

// What a projector object stores of its choices.
struct ProjectorChoices {
  std::int32_t model = 0;
  std::int32_t lens = 0;  // 0 or less: the model's default lens
  Rgb colour = {1, 1, 1};
  std::int32_t frame = 0;      // a value of the frame menu
  bool custom_frame = false;   // the switch that older scenes have in its place
  std::int32_t accessory = 0;  // a value of the accessory menu
};

// Null without a catalogue and for a model that it does not have. A lens that does not fit gives
// way to the model's default. What the catalogue lacks otherwise keeps its default value.
std::shared_ptr<const ProjectorSettings> FillSettingsFromDatabase(const ProjectorDatabase* database,
                                                                  const ProjectorChoices& choices);

// Fills in the frame and the accessories of `choices` anew, for exactly the lens that they name.
// Without `load_meshes` the settings tell which parts have a mesh, but hold none.
void ReadModelParts(const ProjectorDatabase& database, const ProjectorChoices& choices,
                    ProjectorSettings& settings, bool load_meshes);

}  // namespace kavel
