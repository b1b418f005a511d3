// Text labels as small pictures. Safe on any thread.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/pictures/pixel_buffer.h"
#include "engine/pictures/text_raster.h"

namespace kavel {

// Renders white text to the left of a box, vertically centred. Text so long that it would have to
// become unreadably small loses characters at its start.
TextRaster FitTextRun(std::string text, int box_width, int box_height, FontBytes font);

struct TextLabelFrame {
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t margin = 0;  // at the left and the right
  std::int32_t channels = 4;
  std::array<std::uint8_t, 3> background = {};
};

// The text on its background, or the background alone without a font. Empty below 8 x 6 pixels.
PixelBuffer RenderTextLabelBuffer(const std::string& text, const TextLabelFrame& frame,
                                  FontBytes font);

}  // namespace kavel
