// The visible parts of one machine, built from a catalogue model or from the projector's own
// parameters. Runs wherever the scene is evaluated. Centimetres, in the coordinates of the
// projector's root, whose origin is where the light leaves.
#pragma once

#include "engine/settings/projector_settings.h"
#include "host/scene/object.h"

namespace kavel {

// A part is null when the machine lacks it or the host cannot allocate it.
struct Machine {
  host::Owned<host::BaseObject> body;
  host::Owned<host::BaseObject> lens;
  host::Owned<host::BaseObject> chassis;
  host::Owned<host::BaseObject> accessories;
};

// For all three functions, `model` is the projector's loaded record: null for a custom projector,
// and for a model that the catalogue lacks, which gets a plain body and lens.

Machine BuildMachine(host::BaseObject& projector, const ProjectorSettings* model);
// A unit vector.
host::Vector ProjectionDirection(const host::BaseContainer& data, const ProjectorSettings* model);

// How far the lens reaches past the root's origin. Only the plain one that stands in for a missing
// 3D model does.
double LensOverhang(const host::BaseContainer& data, const ProjectorSettings* model);

// A custom projector always has its lens.
bool HasLens(const host::BaseContainer& data);

}  // namespace kavel
