// The box of light that a projector builds in front of its lens.
#pragma once

#include "host/scene/object.h"

namespace kavel {

// Whether a projector is built without its light and its projection box, because its picture is
// mapped onto the scene instead. An object can ask for them all the same. Any thread.
bool ProjectionBoxSuppressed(const host::BaseObject* object);

}  // namespace kavel
