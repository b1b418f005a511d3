/*
 * Maps throw ratios to colours and picks the limits of the luma map. A lens's range is coloured by
 * its middle ratio, then darkened by its role and lightened by its highlight.
 */
#include "engine/display/colours.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/optics/lens_windows.h"

namespace kavel {
namespace {

// The stops must rise strictly from 0 to 1, since the interpolation divides by the distance
// between neighbours.
constexpr std::array<ColourStop, 5> kThrowRatioRamp = {{{0, {0.26, 0.45, 0.95}},
                                                        {0.28, {0.22, 0.72, 0.85}},
                                                        {0.5, {0.45, 0.8, 0.45}},
                                                        {0.72, {0.95, 0.68, 0.28}},
                                                        {1, {0.9, 0.3, 0.3}}}};
constexpr Rgb kBlack = {0, 0, 0};
constexpr Rgb kWhite = {1, 1, 1};

}  // namespace

Rgb ThrowRatioSpectralColor(double throw_ratio) {
  // The position is 0 at 0.3 and 1 at 0.3 * 50 = 15; a ratio of about 2.12 falls on 0.5, the green
  // stop. The floor of 0.0001 keeps zero and negative ratios out of the logarithm.
  const double position = std::log(std::max(0.0001, throw_ratio) / 0.3) / std::log(50);
  const double t = std::clamp(position, 0.0, 1.0);
  std::size_t next = 1;
  while (next + 1 < kThrowRatioRamp.size() && t > kThrowRatioRamp[next].t) ++next;
  const ColourStop& a = kThrowRatioRamp[next - 1];
  const ColourStop& b = kThrowRatioRamp[next];
  return MixColours(a.colour, b.colour, (t - a.t) / (b.t - a.t));
}

Rgb ThrowRatioColourDimmed(bool active, bool second, double lower, double upper, double highlight) {
  const double lift = std::clamp(highlight, 0.0, 1.0);
  const double rest = active ? 1 : second ? 0.8 : 0.45;
  // The highlight closes 60 percent of the gap to full brightness: 0.45 rises to 0.45 + 0.55 * 0.6
  // = 0.78.
  const double brightness = rest + (1 - rest) * 0.6 * lift;
  const Rgb colour = ThrowRatioSpectralColor(LensWindowMidTr(lower, upper));
  return MixColours(MixColours(kBlack, colour, brightness), kWhite, 0.35 * lift);
}

std::vector<ColourStop> LumaColourStops() {
  return {{0, ByteColour(74, 29, 11)},
          {0.25, ByteColour(224, 32, 58)},
          {0.5, ByteColour(255, 90, 31)},
          {0.75, ByteColour(255, 176, 32)},
          {1, ByteColour(255, 243, 221)}};
}

LumaDisplayLimits LumaDisplayRange(bool custom_on, double custom_maximum, double lower,
                                   double default_maximum) {
  const double hi = custom_on && custom_maximum > 0 ? custom_maximum : default_maximum;
  // A lower limit of 100 with a maximum of 50 gives 100 to 101.
  return {lower, hi > lower ? hi : lower + 1};
}

}  // namespace kavel
