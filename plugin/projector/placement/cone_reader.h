// Reads a projector's beam from its object. Any thread that may read the scene.
#pragma once

#include <optional>

#include "host/scene/object.h"
#include "plugin/projector/placement/projector_cone.h"

namespace kavel {

// The beam as of the last build, lit or not. Nullopt for anything but a projector, for a catalogue
// projector without a mounted lens, and for one that is scaled to zero.
std::optional<ProjectorCone> ReadGeneratorLightSource(const host::BaseObject* object);

// The same, but only while the manager has the projector lit.
std::optional<ProjectorCone> GatherLitProjectorSource(const host::BaseObject* object);
// The same, but only while the object is enabled and shown, too: the light that the scene really
// gets.
std::optional<ProjectorCone> GatherActiveProjectorSource(const host::BaseObject* object);

// The centre of the picture, without lens shift, in the world. Nullopt for anything but a
// projector.
std::optional<host::Vector> ScreenCentreOfGenerator(const host::BaseObject* object);

}  // namespace kavel
