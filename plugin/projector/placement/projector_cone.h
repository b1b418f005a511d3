// A projector's beam as other features see it, and its conversion to a photometric light source.
// Any thread.
#pragma once

#include <optional>
#include <string>

#include "engine/beam/photometry.h"
#include "host/values/matrix.h"

namespace kavel {

// Lengths in centimetres.
struct ProjectorCone {
  host::Matrix world;  // beam origin; it runs along -v3, picture right is -v1
  double sw = 0;       // picture width
  double aspect = 1;   // picture height / width
  double tr = 1;       // throw ratio
  double d_scr = 0;    // screen distance
  double h = 0;        // lens shifts, in picture widths
  double v = 0;
  double lumens = 0;    // reaching the picture
  double aperture = 0;  // the beam's width at the lens
};

ProjectorLightSource ProjectorLightSourceFromCone(const ProjectorCone& cone, std::string name = "");

// The illuminance at a world point, and its distance from the lens in centimetres. Nullopt outside
// the beam.
std::optional<BeamLux> IlluminanceAtPoint(const ProjectorCone& cone, const host::Vector& point);

}  // namespace kavel
