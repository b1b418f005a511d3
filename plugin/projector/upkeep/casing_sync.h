// Makes the material of a custom casing once its edits have paused, rather than one for every step
// of a slider. Does nothing off the main thread.
#pragma once

#include "plugin/projector/parameters/records.h"

namespace kavel {

// Asks for the sync, unless one is waiting already.
void ScheduleCasingSync(host::BaseObject& object, Upkeep& upkeep);

}  // namespace kavel
