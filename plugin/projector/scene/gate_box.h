// The gate: a small open box in front of the lens whose far face carries the slide, so that the
// light behind it throws the picture. Runs wherever the scene is evaluated. Centimetres.
#pragma once

#include "engine/beam/projection.h"
#include "host/scene/object.h"

namespace kavel {

// The least depth of a box as it is built, before FitGateBox scales it to the scene.
inline constexpr double kGateBoxClearance = 5;

// Sizes an OpenBox as a copy of the picture's frustum.
void ProjectionGateBox(host::BaseObject& box, const ProjectionParams& picture, bool slide);

// A sized box with the projector's slide material. Null when allocation fails.
host::Owned<host::BaseObject> MakeGateBox(host::BaseObject& projector,
                                          const ProjectionParams& picture);

// Turns the box along `beam`, moves its slide to `clearance` from the lamp, and surrounds it with a
// collar that stops the light which would pass beside the picture.
void FitGateBox(host::BaseObject& box, const BeamFrame& beam, const ProjectionParams& picture,
                double clearance);

}  // namespace kavel
