// Rendering a test card into 8-bit pixels, one sample each. Any thread; no allocation.
#pragma once

#include <cstdint>
#include <span>

#include "engine/card/built_card.h"
#include "engine/card/gobo.h"

namespace kavel {

struct CardRenderRequest {
  std::int32_t width = 0;  // of the output, in pixels
  std::int32_t height = 0;
  bool viewportMode = false;  // lines at least one pixel wide, and a softer filter
  bool encodeSrgb = false;
  CardWindow window = {};     // maps onto the whole output, which is black outside the card
  std::int32_t channels = 3;  // 3 for RGB; any other value gives opaque RGBA

  std::size_t PixelBytes() const { return channels == 3 ? 3 : 4; }
  std::size_t RowBytes() const { return PixelBytes() * width; }
};

// Renders the rows from `first_row` up to, but not including, `end_row`. `out` starts at
// `first_row` and must hold all of them; rows outside the output are left untouched.
void RenderCardRows(const BuiltTestCard& card, const CardRenderRequest& request,
                    std::int32_t first_row, std::int32_t end_row, std::span<std::uint8_t> out);

}  // namespace kavel
