// Rebuilds the projectors that were built at reduced quality, once the user's changes pause. Any
// thread.
#pragma once

#include "host/scene/object.h"

namespace kavel {

// Has the projector rebuilt 500 ms after the last request for any projector, provided that its
// document is the active one then.
void RequestGeneratorUpdate(const host::BaseObject& projector);

// Whether the last request is less than those 500 ms old.
bool GeneratorUpdatesAreHeld();

}  // namespace kavel
