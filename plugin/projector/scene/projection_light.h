// The light that stands for a projector's beam. Runs wherever the scene is evaluated.
#pragma once

#include <span>

#include "engine/beam/projection.h"
#include "host/scene/object.h"

namespace kavel {

inline constexpr char kProjectionLightName[] = "ProjectionLight";

// A rectangular spot with hard shadows. Null when allocation fails.
host::Owned<host::BaseObject> MakeProjectionLight();

// A list for ExcludeFromLight; null entries are skipped.
host::GeData ExclusionList(std::span<const host::BaseObject* const> objects);
// The listed objects are neither lit by the light nor cast its shadows.
void ExcludeFromLight(host::BaseObject& light, const host::GeData& list);

// Tilts the light towards the middle of the picture and makes its cone just contain it.
void FitProjectionLight(host::BaseObject& light, const BeamFrame& beam,
                        const ProjectionParams& picture, double brightness);

// The Redshift engine cannot project a shader through the gate, so its light carries an image, the
// gobo, and takes the exclusions of `light`. Hidden in the views. Null without that engine.
host::Owned<host::BaseObject> MakeGoboLight(const host::BaseObject& light, const BeamFrame& beam,
                                            double cone_tangent, double brightness,
                                            const host::String& image);

// Hides the symbol of every projection light from `first` on, siblings and descendants included.
void HideProjectionLights(host::BaseObject* first);

}  // namespace kavel
