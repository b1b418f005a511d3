// The 3D models of what is mounted on projectors, in the frame of their bodies.
#pragma once

#include <string_view>

#include "data/body_model.h"

namespace kavel {

// A frame that carries a body and stands on others every `pitch`. A half frame is open on top.
ModelMesh BuildFrame(const BodyShape& body, double pitch, bool full);

// The ring that closes the gap between a lens and the casing.
ModelMesh BuildRing(double diameter);

// Any other accessory by its type: "Mount", "Weather cover" or "Filter". Empty for further ones.
ModelMesh BuildAccessory(std::string_view type, const BodyShape& body);

}  // namespace kavel
