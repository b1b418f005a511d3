// Resolves frames and accessories for the whole catalogue in one document. Main thread.
#pragma once

#include "engine/base/json.h"

namespace kavel {

// For every model and lens of the process-wide catalogue: what it offers, and its record under a
// fixed plan of valid and invalid choices. Throws std::runtime_error without a catalogue.
Json SweepAccessories();

}  // namespace kavel
