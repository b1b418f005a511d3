// Reads and writes a custom projector in its object's parameters. Missing values read as 0. Reading
// is safe on any thread while nobody writes.
#pragma once

#include "engine/placement/lens_shift.h"
#include "engine/presets/custom_projector.h"
#include "host/values/container.h"

namespace kavel {

// The lens shift limits.
ShiftTravel ReadCustomShiftTravel(const host::BaseContainer& parameters);

CustomProjectorFields ReadCustomProjectorFields(const host::BaseContainer& parameters);

// Does not write the frame switch. `round` rounds lengths to six decimals of a centimetre, which
// removes the noise of the unit conversion.
void WriteCustomFields(host::BaseContainer& parameters, const CustomProjectorFields& fields,
                       bool round);

// Updates the body size vector from the three separate dimensions.
void SyncCustomBodySize(host::BaseContainer& parameters);

void ApplyCustomProjectorPreset(host::BaseContainer& parameters,
                                const CustomProjectorPreset& preset);
CustomProjectorPreset CustomProjectorPresetFromObject(const host::BaseContainer& parameters,
                                                      const host::String& name);

}  // namespace kavel
