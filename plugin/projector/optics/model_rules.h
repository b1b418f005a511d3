// Brings a projector's parameters back inside what its model allows. Any thread.
#pragma once

#include "engine/settings/projector_settings.h"
#include "host/values/container.h"

namespace kavel {

// Fits a custom lens to its body and holds throw ratio and shift within their limits, the ratio
// only for a custom or a locked lens. A null `record` is read from the catalogue.
void ApplyProjectorRecord(host::BaseContainer& data, const ProjectorSettings* record);

// Only the shift. Here a null `record` leaves a catalogue projector alone.
void HoldShiftWithinLens(host::BaseContainer& data, const ProjectorSettings* record);

// Converts the shift travel of older documents, once.
void MigrateLegacyShiftTravel(host::BaseContainer& data);

// ResetChoicesForLens with the process-wide catalogue.
bool ResetChoicesAfterModelChange(host::BaseContainer& data, bool clear_choices);

}  // namespace kavel
