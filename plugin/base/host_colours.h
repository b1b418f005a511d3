// Colours between the host and the engine. The components are copied, not converted.
#pragma once

#include "engine/pictures/colour_ramp.h"
#include "host/values/vector.h"

namespace kavel {

inline Rgb ToRgb(const host::Vector& colour) {
  return {colour.x, colour.y, colour.z};
}

inline host::Vector ToHostColour(const Rgb& colour) {
  return {colour.r, colour.g, colour.b};
}

}  // namespace kavel
