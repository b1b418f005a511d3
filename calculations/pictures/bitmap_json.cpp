/*
 * Turns bitmaps and colours into JSON and reads colours back. BitmapToJson checks each axis of the
 * window with ExtentWithin, gathers the window's pixels into an RGB and an RGBA byte list, and
 * reports PixelDigest of both. An unusable window throws before a pixel is read.
 */
#include "calculations/pictures/bitmap_json.h"

#include <cinttypes>
#include <cstdio>
#include <stdexcept>
#include <vector>

namespace kavel {
namespace {

// Returns the window's size along one axis.
std::int32_t ExtentWithin(std::int32_t limit, std::int32_t start, std::int32_t extent) {
  // The extent is compared with limit - start because start + extent could overflow. With limit
  // 100 and start 30, extent 70 fits, 71 throws, and -1 passes the test and becomes 70 below.
  if (start < 0 || start >= limit || extent == 0 || extent > limit - start) {
    throw std::runtime_error("bitmap window out of range");
  }
  return extent < 0 ? limit - start : extent;
}

}  // namespace

std::string PixelDigest(std::span<const std::uint8_t> bytes) {
  std::uint64_t hash = 0x14650fb0739d0383;
  for (const std::uint8_t byte : bytes) hash = (hash ^ byte) * 0x100000001b3;
  // Sixteen digits and the closing null.
  char text[17];
  std::snprintf(text, sizeof text, "%016" PRIx64, hash);
  return text;
}

Json BitmapToJson(const host::BaseBitmap* bitmap, const BitmapWindow& window) {
  if (bitmap == nullptr) return nullptr;
  const std::int32_t width = ExtentWithin(bitmap->GetWidth(), window.x, window.width);
  const std::int32_t height = ExtentWithin(bitmap->GetHeight(), window.y, window.height);
  std::vector<std::uint8_t> rgb;
  std::vector<std::uint8_t> rgba;
  // The digests depend on this order: x runs fastest, then y.
  for (std::int32_t y = window.y; y < window.y + height; ++y) {
    for (std::int32_t x = window.x; x < window.x + width; ++x) {
      const auto [r, g, b] = bitmap->GetPixel(x, y);
      rgb.insert(rgb.end(), {r, g, b});
      rgba.insert(rgba.end(), {r, g, b, bitmap->GetAlpha(x, y)});
    }
  }
  Json result = {{"width", width},
                 {"height", height},
                 {"rgb", PixelDigest(rgb)},
                 {"rgba", PixelDigest(rgba)},
                 {"alpha", bitmap->HasAlpha()}};
  // The window holds at least one pixel, so index 3 exists. It is the alpha of the window's first
  // pixel.
  if (bitmap->HasAlpha()) result["alpha_row0"] = rgba[3];
  return result;
}

Rgb ParseColourJson(const Json& value) {
  if (!value.is_array() || value.size() != 3) {
    throw std::runtime_error("[r, g, b] expected, got " + CompactText(value));
  }
  return {value[0].get<double>(), value[1].get<double>(), value[2].get<double>()};
}

Json ColourToJson(const Rgb& colour) {
  return Json::array({colour.r, colour.g, colour.b});
}

}  // namespace kavel
