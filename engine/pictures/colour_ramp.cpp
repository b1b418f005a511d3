/*
 * Maps measured values to colours on an evenly spaced ramp and blends them over a pixel, weighted
 * by coverage. BlendRampSamples normalises each value, samples the ramp, optionally converts the
 * colour to linear, and accumulates before touching the pixel.
 */
#include "engine/pictures/colour_ramp.h"

#include <algorithm>
#include <cmath>

#include "engine/math/unit_range.h"

namespace kavel {

Rgb GammaToLinear(const Rgb& colour) {
  // The test keeps negative components away from std::pow, which would return NaN.
  const auto convert = [](double c) { return c > 0 ? std::pow(c, 2.2) : 0; };
  return {convert(colour.r), convert(colour.g), convert(colour.b)};
}

Rgb SampleColourStops(const std::vector<Rgb>& stops, double t) {
  if (stops.empty()) return {0.5, 0.5, 0.5};
  const std::size_t last = stops.size() - 1;
  const double x = ClampToUnit(t) * static_cast<double>(last);
  // With 5 stops, t = 0.6 gives x = 2.4: stop 2 mixed 0.4 of the way to stop 3. At t = 1, i is
  // already `last`, hence the min below.
  const std::size_t i = static_cast<std::size_t>(x);
  return MixColours(stops[i], stops[std::min(i + 1, last)], x - static_cast<double>(i));
}

double SrgbToLinear(double x) {
  if (!(x > 0)) return 0;
  if (x >= 1) return 1;
  return x <= 0.04045 ? x / 12.92 : std::pow((x + 0.055) / 1.055, 2.4);
}

bool BlendRampSamples(FloatPixel& pixel, std::span<const ValueSample> samples,
                      const RampBlending& blending) {
  Rgb sum;
  double total = 0;
  for (const ValueSample& sample : samples) {
    const double weight = std::min(sample.weight / 256.0, 1.0);
    if (!(weight > 0) || (sample.value <= 0 && !blending.keep_non_positive)) continue;
    Rgb colour = SampleColourStops(blending.stops, (sample.value - blending.lo) / blending.span);
    if (blending.gamma) colour = GammaToLinear(colour);
    sum = {sum.r + weight * colour.r, sum.g + weight * colour.g, sum.b + weight * colour.b};
    total += weight;
  }
  if (!(total > 0)) return false;
  // The sum is already weighted by coverage. Half coverage at opacity 0.8 keeps 0.6 of the old
  // pixel.
  const double rest = 1 - std::min(total, 1.0) * blending.opacity;
  pixel = {static_cast<float>(pixel.r * rest + blending.opacity * sum.r),
           static_cast<float>(pixel.g * rest + blending.opacity * sum.g),
           static_cast<float>(pixel.b * rest + blending.opacity * sum.b)};
  return true;
}

}  // namespace kavel
