// Pictures and colours as JSON. A picture is given as digests of its pixels, so that cases can
// compare it without carrying it. Any thread.
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/base/json.h"
#include "engine/pictures/colour_ramp.h"
#include "host/pictures/bitmap.h"

namespace kavel {

// 64-bit FNV-1a with the start value that case files use, as 16 lowercase hexadecimal digits.
std::string PixelDigest(std::span<const std::uint8_t> bytes);

// A negative width or height reaches to the bitmap's edge.
struct BitmapWindow {
  std::int32_t x = 0;
  std::int32_t y = 0;
  std::int32_t width = -1;
  std::int32_t height = -1;
};

// {"width", "height", "rgb", "rgba", "alpha"}, and "alpha_row0" if the bitmap has an alpha channel.
// Returns null for a null bitmap. Throws std::runtime_error for a window that is empty or not
// inside the bitmap.
Json BitmapToJson(const host::BaseBitmap* bitmap, const BitmapWindow& window = {});

// [r, g, b], of any range. The reader throws for anything else.
Rgb ParseColourJson(const Json& value);
Json ColourToJson(const Rgb& colour);

}  // namespace kavel
