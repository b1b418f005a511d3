// The parameters of a new projector: a custom one, five metres from its picture. Any thread that
// may use the object.
#pragma once

#include "host/scene/object.h"

namespace kavel {

// The object must have its container.
void WriteInitialValues(host::BaseObject& object);

}  // namespace kavel
