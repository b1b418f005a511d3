// An 8-bit sRGB texture that is sampled in linear colour. Sampling is safe on any thread.
#pragma once

#include <array>
#include <cstdint>

#include "engine/pictures/colour_ramp.h"
#include "engine/pictures/pixel_buffer.h"

namespace kavel {

class SrgbTexture {
 public:
  // `rgb` must have 3 channels and at least one pixel.
  explicit SrgbTexture(PixelBuffer rgb);

  const PixelBuffer& Pixels() const { return rgb_; }

  // Bilinear, with row 0 at v = 0. The texture repeats, but opposite edges do not bleed into each
  // other. A coordinate that is not finite counts as 0.
  Rgb Sample(double u, double v) const;

 private:
  Rgb Texel(std::int32_t x, std::int32_t y) const;

  PixelBuffer rgb_;
  std::array<double, 256> linear_;  // by sRGB code
};

}  // namespace kavel
