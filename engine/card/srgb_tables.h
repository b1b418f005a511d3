// sRGB conversions by table look-up, for per-pixel use. Arguments are clamped to 0..1, and NaN
// counts as 0. Any thread.
#pragma once

#include <cstdint>

namespace kavel {

// Decodes in 1024 steps. SrgbToLinear in colour_ramp.h is the exact curve.
double SRGBToLinear(double x);

// Encodes in 4096 steps.
std::uint8_t LinearToSrgb8(double x);

}  // namespace kavel
