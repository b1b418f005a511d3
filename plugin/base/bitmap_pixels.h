// The pixels of a host bitmap as plain bytes, rows from the top. Any thread.
#pragma once

#include <cstdint>
#include <vector>

#include "host/pictures/bitmap.h"

namespace kavel {

std::vector<std::uint8_t> BitmapRgbBytes(const host::BaseBitmap& bitmap);
// Opaque if the bitmap has no alpha channel.
std::vector<std::uint8_t> BitmapRgbaBytes(const host::BaseBitmap& bitmap);

}  // namespace kavel
