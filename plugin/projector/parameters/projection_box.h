// The box of light that a projector builds in front of its lens.
#pragma once

#include "host/scene/object.h"

namespace kavel {

// Whether a projector is built without its light and its projection box, because its picture is
// camera-mapped instead. A projector can opt to keep them. Any thread.
bool ProjectionBoxSuppressed(const host::BaseObject* object);

}  // namespace kavel
