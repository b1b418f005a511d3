// What a projector object has chosen from the catalogue, in its parameters. Reading is safe on any
// thread while nobody writes.
#pragma once

#include "engine/settings/catalogue_fill.h"
#include "host/values/container.h"

namespace kavel {

ProjectorChoices ReadProjectorChoices(const host::BaseContainer& parameters);

// Makes a new lens the valid one: the throw ratio starts at its range's lower end. `clear_choices`
// also takes away the catalogue's frame, the accessory and the quad pixels. False when the range is
// not known: for a custom projector, without a catalogue, or when no lens fits the model.
bool ResetChoicesForLens(host::BaseContainer& parameters, const ProjectorDatabase* database,
                         bool clear_choices);

}  // namespace kavel
