// Colour ramps: evenly spaced colours, mixed linearly in between. Safe on any thread.
#pragma once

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

}  // namespace kavel
