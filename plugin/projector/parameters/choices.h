// The catalogue choices stored in a projector object's parameters. Reading is safe on any thread
// while nobody writes.
#pragma once

#include "engine/settings/catalogue_fill.h"
#include "host/values/container.h"

namespace kavel {

ProjectorChoices ReadProjectorChoices(const host::BaseContainer& parameters);

// Whether the parameter is the lens, the frame or the accessory.
bool IsCatalogueMenu(std::int32_t id);
// Whether such a menu has the entry `choice` for this projector. True without a catalogue.
bool ModelOffers(const host::BaseContainer& parameters, const ProjectorDatabase* database,
                 std::int32_t menu, std::int32_t choice);

// Resets the parameters for a newly chosen lens: the throw ratio goes to the lower end of its
// range. `clear_choices` also clears the catalogue frame, the accessory and the quad pixels.
// Returns false if the range is unknown: for a custom projector, without a catalogue, or when no
// lens fits the model.
bool ResetChoicesForLens(host::BaseContainer& parameters, const ProjectorDatabase* database,
                         bool clear_choices);

}  // namespace kavel
