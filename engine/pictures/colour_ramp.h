// Colours and ramps of evenly spaced ones, mixed linearly in between. Safe on any thread.
#pragma once

#include <span>
#include <vector>

namespace kavel {

// Components from 0 to 1.
struct Rgb {
  double r = 0;
  double g = 0;
  double b = 0;

  friend bool operator==(const Rgb&, const Rgb&) = default;
};

// `a` for 0, `b` for 1, the even mix in between.
inline Rgb MixColours(const Rgb& a, const Rgb& b, double f) {
  return {a.r + (b.r - a.r) * f, a.g + (b.g - a.g) * f, a.b + (b.b - a.b) * f};
}

// The colour at `t`, limited to 0..1; grey 0.5 for an empty ramp.
Rgb SampleColourStops(const std::vector<Rgb>& stops, double t);

// The linear value of an sRGB component, both from 0 to 1.
double SrgbToLinear(double x);

// A measured value in a pixel, and how much of the pixel it covers in units of 1/256.
struct ValueSample {
  double value = 0;
  float weight = 0;
};

struct FloatPixel {
  float r = 0;
  float g = 0;
  float b = 0;
};

// How values become colours over a rendered picture.
struct RampBlending {
  const std::vector<Rgb>& stops;   // grey when empty
  double lo = 0;                   // the value of the first colour
  double span = 1;                 // from there to the value of the last one
  bool keep_non_positive = false;  // also values of 0 and less are shown
  bool gamma = false;              // the colours are made linear
  float opacity = 1;
};

// Lays the colours of `samples` over `pixel`. False, with the pixel untouched, when none is shown.
bool BlendRampSamples(FloatPixel& pixel, std::span<const ValueSample> samples,
                      const RampBlending& blending);

}  // namespace kavel
