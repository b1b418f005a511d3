// The colours of a projector's beam and screen in a view. Any thread that may read the scene.
#pragma once

#include "engine/pictures/colour_ramp.h"
#include "host/scene/object.h"

namespace kavel {

Rgb BeamColour(const host::BaseObject& object);
Rgb ScreenColour(const host::BaseObject& object);

}  // namespace kavel
