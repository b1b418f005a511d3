// The parameters of a new projector: a custom one, five metres from a picture five metres wide.
#pragma once

#include "host/scene/object.h"

namespace kavel {

// The object must have its container.
void WriteInitialValues(host::BaseObject& object);

}  // namespace kavel
