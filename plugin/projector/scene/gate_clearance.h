// The distance between a projector's lamp and its gate. Shadows lose precision with distance, so
// the gate stands farther out the farther the light has to reach. Any thread that may use the
// object. Centimetres.
#pragma once

#include "host/scene/document.h"

namespace kavel {

// The stored clearance, within 2 to 25.
double GateClearance(const host::BaseContainer& data);

// Adapts the clearance to the scene in front of the projector's lights, and has the projector
// rebuilt when that moves the gate. It grows at once but shrinks only when it is clearly too large.
// The scene's bounds may be up to 200 ms old.
void UpdateShadowGateClearance(host::BaseObject& projector, const host::BaseDocument& document);

}  // namespace kavel
