/*
 * Copies a host bitmap row by row into one tightly packed vector, with three bytes per pixel or
 * with alpha interleaved as a fourth.
 */
#include "plugin/base/bitmap_pixels.h"

#include <algorithm>

namespace kavel {

std::vector<std::uint8_t> BitmapRgbBytes(const host::BaseBitmap& bitmap) {
  const std::size_t row_bytes = std::size_t{3} * bitmap.GetWidth();
  std::vector<std::uint8_t> bytes(row_bytes * bitmap.GetHeight());
  for (int y = 0; y < bitmap.GetHeight(); ++y) {
    std::copy_n(bitmap.Row(y), row_bytes, &bytes[y * row_bytes]);
  }
  return bytes;
}

std::vector<std::uint8_t> BitmapRgbaBytes(const host::BaseBitmap& bitmap) {
  std::vector<std::uint8_t> bytes(std::size_t{4} * bitmap.GetWidth() * bitmap.GetHeight());
  std::uint8_t* out = bytes.data();
  for (int y = 0; y < bitmap.GetHeight(); ++y) {
    const std::uint8_t* row = bitmap.Row(y);
    for (int x = 0; x < bitmap.GetWidth(); ++x) {
      // copy_n returns the position after the three colour bytes, which is where this pixel's
      // alpha goes.
      out = std::copy_n(row + 3 * x, 3, out);
      *out++ = bitmap.GetAlpha(x, y);
    }
  }
  return bytes;
}

}  // namespace kavel
