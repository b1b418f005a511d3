// A custom projector in the parameters of its object. What a container does not hold reads as 0.
// Reading is safe on any thread while nobody writes.
#pragma once

#include "engine/placement/lens_shift.h"
#include "engine/presets/custom_projector.h"
#include "host/values/container.h"

namespace kavel {

// How far its lens moves the picture.
ShiftTravel ReadCustomShiftTravel(const host::BaseContainer& parameters);

CustomProjectorFields ReadCustomProjectorFields(const host::BaseContainer& parameters);

// The frame's switch is not written. `round` takes away what the change of units leaves behind
// the sixth decimal of a centimetre.
void WriteCustomFields(host::BaseContainer& parameters, const CustomProjectorFields& fields,
                       bool round);

// Brings the vector of the body's size up to date.
void SyncCustomBodySize(host::BaseContainer& parameters);

void ApplyCustomProjectorPreset(host::BaseContainer& parameters,
                                const CustomProjectorPreset& preset);
CustomProjectorPreset CustomProjectorPresetFromObject(const host::BaseContainer& parameters,
                                                      const host::String& name);

}  // namespace kavel
