// Renders text labels into small images. Thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/pictures/pixel_buffer.h"
#include "engine/pictures/text_raster.h"

namespace kavel {

// Renders white text, left-aligned and vertically centred in a box. Text that would have to shrink
// to an unreadable size is truncated at its start.
TextRaster FitTextRun(std::string text, int box_width, int box_height, FontBytes font);

struct TextLabelFrame {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t margin = 0;  // left and right margin
  std::int32_t channels = 4;
  std::array<std::uint8_t, 3> background = {};
};

// Renders the text on its background, or only the background if there is no font. Empty for sizes
// below 8 x 6 pixels.
PixelBuffer RenderTextLabelBuffer(const std::string& text, const TextLabelFrame& frame,
                                  FontBytes font);

}  // namespace kavel
