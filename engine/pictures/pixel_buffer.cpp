/*
 * Builds small images in memory and converts grey images to colour or to alpha icons.
 * MakeFilledBuffer does the allocation for the other builders, which then overwrite only the bytes
 * that differ, such as the alpha of a white image. Pixels are addressed by byte offset, so the
 * loops depend on the channel count and width chosen there.
 */
#include "engine/pictures/pixel_buffer.h"

#include <algorithm>

#include "engine/math/unit_range.h"

namespace kavel {
namespace {

// Widens before multiplying, so large sizes do not overflow 32 bits. A negative size would turn
// into a huge count, so callers must exclude it.
std::size_t PixelCount(std::int32_t width, std::int32_t height) {
  return static_cast<std::size_t>(width) * static_cast<std::size_t>(height);
}

// The range of source pixels that one icon cell covers along one axis.
struct Span {
  std::int64_t begin = 0;
  std::int64_t end = 0;
};

// Neighbouring cells share their borders: 10 pixels in 4 cells give 0-2, 2-5, 5-7 and 7-10. If
// there are more cells than pixels, each still gets one pixel, so 2 pixels in 4 cells are used
// twice each.
Span CellSpan(std::int64_t length, std::int64_t cell, std::int64_t cells) {
  const std::int64_t begin = length * cell / cells;
  return {begin, std::min(std::max(length * (cell + 1) / cells, begin + 1), length)};
}

std::uint8_t MeanOf(const GreyImage& image, Span rows, Span columns) {
  std::int64_t sum = 0;
  for (std::int64_t y = rows.begin; y < rows.end; ++y) {
    const std::uint8_t* row = image.pixels.data() + y * image.width;
    for (std::int64_t x = columns.begin; x < columns.end; ++x) sum += row[x];
  }
  const std::int64_t count = (rows.end - rows.begin) * (columns.end - columns.begin);
  return static_cast<std::uint8_t>(count > 0 ? sum / count : 0);
}

}  // namespace

bool GreyImage::Empty() const {
  // The signs are tested first because PixelCount needs sizes that are not negative.
  return width <= 0 || height <= 0 || pixels.size() < PixelCount(width, height);
}

PixelBuffer MakeFilledBuffer(std::int32_t width, std::int32_t height, std::int32_t channels,
                             std::uint8_t r, std::uint8_t g, std::uint8_t b) {
  PixelBuffer buffer = {width, height, channels == 3 ? 3 : 4, {}};
  const std::uint8_t colour[] = {r, g, b, 255};
  buffer.pixels.resize(PixelCount(width, height) * buffer.channels);
  for (std::size_t i = 0; i < buffer.pixels.size(); i += buffer.channels) {
    // Copies three or four bytes, so the 255 is used only as the alpha of RGBA.
    std::copy_n(colour, buffer.channels, &buffer.pixels[i]);
  }
  return buffer;
}

PixelBuffer MakeWhiteSwatch4x4() {
  PixelBuffer buffer = MakeFilledBuffer(4, 4, 4, 255, 255, 255);
  // An alpha of 77 is about 30 percent.
  for (std::size_t i = 3; i < buffer.pixels.size(); i += 4) buffer.pixels[i] = 77;
  return buffer;
}

PixelBuffer MakeDarkSwatch8x8(std::int32_t channels) {
  return MakeFilledBuffer(8, 8, channels, 38, 39, 47);
}

std::int32_t OpacityPercent(double opacity) {
  return static_cast<std::int32_t>(ClampToUnit(opacity) * 100 + 0.5);
}

PixelBuffer MakeAlphaRampBuffer(const std::vector<double>& samples, double opacity) {
  if (samples.empty()) return {};
  const double overall = OpacityPercent(opacity) / 100.0;
  PixelBuffer buffer =
      MakeFilledBuffer(4, static_cast<std::int32_t>(samples.size()), 4, 255, 255, 255);
  for (std::size_t i = 0; i < buffer.pixels.size() / 4; ++i) {
    // The buffer is four pixels wide, so pixel i lies in row i / 4, and byte 4 * i + 3 is its
    // alpha.
    buffer.pixels[4 * i + 3] = UnitToByte(overall * ClampToUnit(samples[i / 4]));
  }
  return buffer;
}

PixelBuffer GreyToSquareAlphaIcon(const GreyImage& image, std::int32_t size) {
  if (image.Empty() || size <= 0) return {};
  std::vector<std::uint8_t> means;
  means.reserve(PixelCount(size, size));
  for (std::int32_t i = 0; i < size; ++i) {
    const Span rows = CellSpan(image.height, i, size);
    for (std::int32_t j = 0; j < size; ++j) {
      means.push_back(MeanOf(image, rows, CellSpan(image.width, j, size)));
    }
  }
  const int largest = *std::max_element(means.begin(), means.end());
  // Also prevents a division by zero below. A very dark image can end here too, since the means
  // are rounded down.
  if (largest == 0) return {};
  PixelBuffer icon = MakeFilledBuffer(size, size, 4, 255, 255, 255);
  for (std::size_t i = 0; i < means.size(); ++i) {
    // With a largest mean of 200, a mean of 50 becomes 63.
    icon.pixels[4 * i + 3] = static_cast<std::uint8_t>(means[i] * 255 / largest);
  }
  return icon;
}

PixelBuffer GreyToColourBuffer(const GreyImage& image, std::int32_t channels, bool flip) {
  if (image.Empty()) return {};
  PixelBuffer buffer = MakeFilledBuffer(image.width, image.height, channels, 0, 0, 0);
  std::uint8_t* pixel = buffer.pixels.data();
  for (std::int32_t y = 0; y < image.height; ++y) {
    // Only the source row is mirrored; the output is written in order. With 3 rows, output row 0
    // reads row 2.
    const std::int64_t source = flip ? image.height - 1 - y : y;
    const std::uint8_t* row = image.pixels.data() + source * image.width;
    for (std::int32_t x = 0; x < image.width; ++x, pixel += buffer.channels) {
      // The alpha, if there is one, stays at the 255 set by MakeFilledBuffer.
      pixel[0] = pixel[1] = pixel[2] = row[x];
    }
  }
  return buffer;
}

std::int32_t PowerOfTwoTextureEdge(std::int32_t size) {
  // 100 gives 128, 5000 gives 4096, and sizes of 8 or less, even negative ones, give 8.
  std::int32_t edge = 8;
  while (edge < std::min(size, 4096)) edge *= 2;
  return edge;
}

}  // namespace kavel
