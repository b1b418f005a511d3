// The casing of a projector that is built from sizes, in centimetres as scenes keep them.
// Safe on any thread.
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

// Brings the sizes into the range that meshes can be built from. Those within it stay as they are,
// to the bit.
void ClampBodyAndLensCm(CasingParametersCm& casing);

// Where the light leaves the lens, in centimetres and the host's frame.
LensExitFrame ScaledLensExitCm(const CasingParametersCm& casing);
LensExitFrame ScaledLensExitCm(const LensFrame& metres);

}  // namespace kavel
