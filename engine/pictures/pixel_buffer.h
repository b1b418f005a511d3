// In-memory images, built before they are passed to a host bitmap or drawing call. Plain values;
// the functions are thread-safe.
#pragma once

#include <cstdint>
#include <vector>

namespace kavel {

// Top-down rows of interleaved RGB or RGBA. An empty buffer has zero size and no pixels.
struct PixelBuffer {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t channels = 4;
  std::vector<std::uint8_t> pixels;
};

// One byte per pixel, top-down rows; 0 is black.
struct GreyImage {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::vector<std::uint8_t> pixels;

  // Also true if there are too few pixels for the size.
  bool Empty() const;
};

// Returns an opaque single-colour buffer: RGB if `channels` is 3, otherwise RGBA.
PixelBuffer MakeFilledBuffer(std::int32_t width, std::int32_t height, std::int32_t channels,
                             std::uint8_t r, std::uint8_t g, std::uint8_t b);

// Swatches for drawing viewport text and marks: translucent white, and opaque dark.
PixelBuffer MakeWhiteSwatch4x4();
PixelBuffer MakeDarkSwatch8x8(std::int32_t channels);

// Converts an opacity in 0..1 to an integer percentage.
std::int32_t OpacityPercent(double opacity);
// Returns a white image four pixels wide with one row per sample. Each sample (0..1) sets its row's
// alpha, scaled by `opacity` rounded to a whole percent.
PixelBuffer MakeAlphaRampBuffer(const std::vector<double>& samples, double opacity);

// Downsamples the image to a white square icon. Each cell's mean becomes its alpha, normalised so
// that the brightest cell is opaque. Empty if the image is empty or black.
PixelBuffer GreyToSquareAlphaIcon(const GreyImage& image, std::int32_t size);
// Converts to an opaque colour image, flipped vertically with `flip`. Empty for an empty image.
PixelBuffer GreyToColourBuffer(const GreyImage& image, std::int32_t channels, bool flip);

// Returns the smallest power of two that is at least `size`, clamped to 8..4096.
std::int32_t PowerOfTwoTextureEdge(std::int32_t size);

}  // namespace kavel
