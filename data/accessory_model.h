// Builds the 3D models of projector accessories, in the coordinate frame of the projector body.
#pragma once

#include <string_view>

#include "data/body_model.h"

namespace kavel {

// Builds a stacking frame around `body`; stacked frames repeat every `pitch`. A half frame is open
// on top.
ModelMesh BuildFrame(const BodyShape& body, double pitch, bool full);

// The ring that closes the gap between a lens and the casing.
ModelMesh BuildRing(double diameter);

// Builds an accessory of type "Mount", "Weather cover" or "Filter". Empty for any other type.
ModelMesh BuildAccessory(std::string_view type, const BodyShape& body);

}  // namespace kavel
