// The square texture through which a light throws the test card. Any thread.
#pragma once

#include <cstdint>

namespace kavel {

// A rectangle in card UV units: the card spans 0..1, with v downwards. It may reach outside.
struct CardWindow {
  double uMin = 0;
  double vMin = 0;
  double uMax = 1;
  double vMax = 1;

  friend bool operator==(const CardWindow&, const CardWindow&) = default;
};

// The gobo's top-left corner in card UV units, and its side in card widths.
struct GoboSquare {
  double u0 = 0;
  double v0 = 0;
  double side = 1;
};

// The part of the card that the gobo shows. An aspect that is not above 0 counts as 1.
CardWindow GoboWindow(const GoboSquare& gobo, double aspect);

// The texture's edge in pixels: one per card pixel, from 256 up to 2048, or 8192 for a render.
std::int32_t GoboEdge(std::int32_t card_width, bool for_render, double side);

}  // namespace kavel
