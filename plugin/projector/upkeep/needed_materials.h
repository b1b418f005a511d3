// The catalogue materials that a projector's build may ask for. The upkeep makes them and the purge
// keeps them, both from this one list, so that neither undoes the other's work. Any thread.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/settings/projector_settings.h"
#include "plugin/materials/materials.h"

namespace kavel {

struct CatalogueMaterial {
  std::int32_t id = 0;  // a PbrMaterial row; 0 for none
  MaterialUse use = MaterialUse::kPart;
  host::Vector tint = kNoTint;
};

struct NeededMaterials {
  std::vector<CatalogueMaterial> shared;
  std::int32_t lens_on = 0;  // copied for the projector's own lit lens; 0 for none
};

NeededMaterials MaterialsOfCustomProjector(const ProjectorDatabase& database);
NeededMaterials MaterialsOfModel(const ProjectorSettings& record);

}  // namespace kavel
