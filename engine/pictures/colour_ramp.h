// Colours, and linearly interpolated ramps of evenly spaced colours. Thread-safe.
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

// From components of 0 to 255.
constexpr Rgb ByteColour(int r, int g, int b) {
  return {r / 255.0, g / 255.0, b / 255.0};
}

// Interpolates linearly from `a` (f = 0) to `b` (f = 1).
inline Rgb MixColours(const Rgb& a, const Rgb& b, double f) {
  return {a.r + (b.r - a.r) * f, a.g + (b.g - a.g) * f, a.b + (b.b - a.b) * f};
}

// Returns the colour at `t`, clamped to 0..1; grey 0.5 for an empty ramp.
Rgb SampleColourStops(const std::vector<Rgb>& stops, double t);

// Converts an sRGB component to linear; both are in 0..1.
double SrgbToLinear(double x);
// Approximates SrgbToLinear by the power 2.2.
Rgb GammaToLinear(const Rgb& colour);

// A measured value in a pixel, and its coverage of that pixel in units of 1/256.
struct ValueSample {
  double value = 0;
  float weight = 0;
};

struct FloatPixel {
  float r = 0;
  float g = 0;
  float b = 0;
};

// How values are mapped to colours and blended over a rendered picture.
struct RampBlending {
  const std::vector<Rgb>& stops;   // grey when empty
  double lo = 0;                   // the value of the first colour
  double span = 1;                 // value range from the first colour to the last
  bool keep_non_positive = false;  // also show values of 0 or less
  bool gamma = false;              // convert the colours to linear
  float opacity = 1;
};

// Blends the colours of `samples` over `pixel`. Returns false, leaving the pixel unchanged, if no
// sample is shown.
bool BlendRampSamples(FloatPixel& pixel, std::span<const ValueSample> samples,
                      const RampBlending& blending);

}  // namespace kavel
