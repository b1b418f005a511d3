// Pictures in plain memory, as they are built before a host's bitmap or drawing function takes
// them. Plain values; the functions are safe on any thread.
#pragma once

#include <cstdint>
#include <vector>

namespace kavel {

// Rows from the top, channels side by side: RGB or RGBA. Empty: no size and no pixels.
struct PixelBuffer {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t channels = 4;
  std::vector<std::uint8_t> pixels;
};

// One byte a pixel, rows from the top; 0 is black.
struct GreyImage {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::vector<std::uint8_t> pixels;

  // True also when the pixels do not suffice for the size.
  bool Empty() const;
};

// A buffer of one colour; opaque. Three channels when asked for three, otherwise four.
PixelBuffer MakeFilledBuffer(std::int32_t width, std::int32_t height, std::int32_t channels,
                             std::uint8_t r, std::uint8_t g, std::uint8_t b);

// What the viewport's text and marks are drawn from: a translucent white and an opaque dark one.
PixelBuffer MakeWhiteSwatch4x4();
PixelBuffer MakeDarkSwatch8x8(std::int32_t channels);

// An opacity from 0 to 1 in whole percent.
std::int32_t OpacityPercent(double opacity);
// White, four pixels wide, one row for each sample from 0 to 1 that becomes its alpha, at an
// overall opacity in whole percent.
PixelBuffer MakeAlphaRampBuffer(const std::vector<double>& samples, double opacity);

// The image as a white square icon: the mean of each cell is its alpha, the brightest cell opaque.
// Empty when the image is empty or black.
PixelBuffer GreyToSquareAlphaIcon(const GreyImage& image, std::int32_t size);
// The image in colour, opaque, upside down with `flip`. Empty for an empty image.
PixelBuffer GreyToColourBuffer(const GreyImage& image, std::int32_t channels, bool flip);

// The smallest power of two that holds `size` pixels, from 8 to 4096.
std::int32_t PowerOfTwoTextureEdge(std::int32_t size);

}  // namespace kavel
