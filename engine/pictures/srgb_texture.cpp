/*
 * Samples an 8-bit texture bilinearly, decoding each texel through a table before mixing, so that
 * the interpolation happens in linear light. The constructor fills the table once, and sampling
 * only reads it.
 */
#include "engine/pictures/srgb_texture.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <utility>

#include "engine/math/finite.h"

namespace kavel {
namespace {

// The two texels around a coordinate, along one axis.
struct Neighbours {
  std::int32_t first;
  std::int32_t second;
  double second_weight;
};

Neighbours NeighboursOf(double coordinate, std::int32_t size) {
  // Subtracting the floor wraps the coordinate, so -0.25 becomes 0.75. The half texel puts whole
  // positions at texel centres: 0.5 on 4 texels gives 1.5, an equal mix of texels 1 and 2.
  const double position = FiniteOrZero(coordinate - std::floor(coordinate)) * size - 0.5;
  const auto below = static_cast<std::int32_t>(std::floor(position));
  // At an edge both indices clamp to the same texel, so the weight has no effect there.
  return {std::max(below, 0), std::min(below + 1, size - 1), position - below};
}

}  // namespace

SrgbTexture::SrgbTexture(PixelBuffer rgb) : rgb_(std::move(rgb)) {
  assert(rgb_.channels == 3 && !rgb_.pixels.empty());
  for (int code = 0; code < 256; ++code) linear_[code] = SrgbToLinear(code / 255.0);
}

Rgb SrgbTexture::Sample(double u, double v) const {
  const Neighbours x = NeighboursOf(u, rgb_.width);
  const Neighbours y = NeighboursOf(v, rgb_.height);
  const auto along = [&](std::int32_t row) {
    return MixColours(Texel(x.first, row), Texel(x.second, row), x.second_weight);
  };
  return MixColours(along(y.first), along(y.second), y.second_weight);
}

Rgb SrgbTexture::Texel(std::int32_t x, std::int32_t y) const {
  const std::uint8_t* texel = &rgb_.pixels[3 * (static_cast<std::size_t>(y) * rgb_.width + x)];
  return {linear_[texel[0]], linear_[texel[1]], linear_[texel[2]]};
}

}  // namespace kavel
