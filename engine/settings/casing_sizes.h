// Converts a projector's casing from the metres and axes of the 3D models to the centimetres and
// axes that scenes store. Thread-safe.
#pragma once

#include "engine/geometry/lens_placement.h"
#include "engine/settings/casing_parameters.h"

namespace kavel {

// Convert a 3D model's point in metres, or its direction, to the host's frame, in which z is
// negated and lengths are in centimetres.
Vector3D ModelPointToHost(const Vector3D& metres);
Vector3D ModelDirectionToHost(const Vector3D& direction);

struct CasingParametersCm {
  BodyPreset Body;
  LensPreset Lens;

  friend bool operator==(const CasingParametersCm&, const CasingParametersCm&) = default;
};

CasingParametersCm CasingInCentimetres(const ProceduralBody& body,
                                       const ProceduralLensGeometry& lens);

// Clamps the sizes to a range from which meshes can be built. Values in range stay bit-identical.
void ClampBodyAndLensCm(CasingParametersCm& casing);

// Returns where the light exits the lens, in centimetres in the host's frame.
LensExitFrame ScaledLensExitCm(const CasingParametersCm& casing);
LensExitFrame ScaledLensExitCm(const LensFrame& metres);

}  // namespace kavel
