// Fills a projector's settings from the catalogue. Thread-safe.
//
// The settings for each model and lens are computed once and cached with the catalogue; later calls
// copy them and share their meshes.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/catalogue/projector_database.h"
#include "engine/settings/projector_settings.h"

namespace kavel {

// The choices stored on a projector object.
struct ProjectorChoices {
  std::int32_t model = 0;
  std::int32_t lens = 0;  // 0 or less selects the model's default lens
  Rgb colour = {1, 1, 1};
  std::int32_t frame = 0;      // a value of the frame menu
  bool custom_frame = false;   // older scenes store this flag instead
  std::int32_t accessory = 0;  // a value of the accessory menu
};

// Returns null if `database` is null or lacks the model. A lens that does not fit is replaced by
// the model's default. Any other missing data keeps its default value.
std::shared_ptr<const ProjectorSettings> FillSettingsFromDatabase(const ProjectorDatabase* database,
                                                                  const ProjectorChoices& choices);

// The same, but a lens that the catalogue does not list for the model stays. The settings are then
// those of the model without any relation.
std::shared_ptr<const ProjectorSettings> FillSettingsOfPlan(const ProjectorDatabase* database,
                                                            const ProjectorChoices& choices);

// Copies what the catalogue says about a lens on the model. The matrix must be set already.
void CopyRelation(const RelationRow& relation, ProjectorSettings& settings);

// Fills in only the figures of model, lens and frame, without the body and without loading meshes.
// Writes nothing if the catalogue lacks the model.
void FillFiguresFromDatabase(const ProjectorDatabase& database, const ProjectorChoices& choices,
                             ProjectorSettings& settings);

// Refills the frame and accessories from `choices`, for exactly the lens given there. Without
// `load_meshes`, the settings record which parts have a mesh but do not load it.
void ReadModelParts(const ProjectorDatabase& database, const ProjectorChoices& choices,
                    ProjectorSettings& settings, bool load_meshes);

}  // namespace kavel
