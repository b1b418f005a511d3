// The generator objects besides the projector. Three are hidden parts that projectors are built
// from: a frame of bars, the open box of a beam and a lens; their parameters are named in
// plugin/base/part_objects.h. The Projector Builder is where a user designs a body and a lens. Main
// thread, unless noted.
#pragma once

#include <optional>

#include "host/scene/object.h"

namespace kavel {

// Each returns false if the host refuses the class.
bool RegisterOpenBox();
bool RegisterLensGenerator();
bool RegisterFrameObject();
bool RegisterProjectorBuilder();

// The name of the material of a Projector Builder's body; nullopt for any other object. Any
// thread that may read the scene.
std::optional<host::String> BuilderCasingMaterialName(const host::BaseObject& object);

}  // namespace kavel
