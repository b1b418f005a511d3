// A procedural projector's casing in centimetres, the unit that scenes store. Thread-safe.
#pragma once

#include "engine/geometry/lens_placement.h"
#include "engine/settings/casing_parameters.h"

namespace kavel {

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
