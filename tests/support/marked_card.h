// A test card that shows which way round it lies, and the check of where a render has it.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "host/pictures/bitmap.h"
#include "plugin/shaders/shaders.h"

namespace kavel {

// Top left, top right, bottom right, bottom left.
using Quad = std::array<host::Vector, 4>;

// All blue, with a green block in the top left quarter.
inline void MarkCard(host::BaseShader& card) {
  for (const Param<bool>& part :
       {CARD_SHOW_FRAME, CARD_SHOW_CENTRE_CROSS, CARD_SHOW_CENTRE_ARROWS, CARD_SHOW_GRID,
        CARD_SHOW_EDGE_ARROWS, CARD_SHOW_DIAGONALS, CARD_SHOW_CORNER_ARROWS, CARD_SHOW_CIRCLES,
        CARD_GREYSCALE, CARD_SOFT_TEXT_STYLE, CARD_TITLE.enabled, CARD_SECONDARY.enabled,
        CARD_FOOTER.enabled, CARD_RESOLUTION_LABEL.enabled, CARD_RATIO_LABEL.enabled}) {
    Set(card, part, false);
  }
  Set(card, CARD_BACKGROUND_COLOUR, {0, 0, 1});
  Set(card, CARD_TEXT_FILL_COLOUR, {0, 1, 0});
  Set(card, CARD_TEXT_OUTLINE_WIDTH, 0);
  Set(card, CARD_TEXTS[0].text, "█");
  Set(card, CARD_TEXTS[0].size, 0.2);
  Set(card, CARD_TEXTS[0].x, 0.2);
  Set(card, CARD_TEXTS[0].y, 0.2);
}

// In pixels, from the nearest edge of a clockwise quad; negative outside.
inline double DepthInside(const Quad& quad, double x, double y) {
  double depth = 1e9;
  for (std::size_t i = 0; i < quad.size(); ++i) {
    const host::Vector& from = quad[i];
    const host::Vector& to = quad[(i + 1) % quad.size()];
    const host::Vector along = host::Normalized({to.x - from.x, to.y - from.y, 0});
    depth = std::min(depth, along.x * (y - from.y) - along.y * (x - from.x));
  }
  return depth;
}

// The marked card covers `quad`, which is in pixels, and nothing else; its block has more than
// `least_green` pixels.
inline void ExpectMarkedCardOn(const host::BaseBitmap& picture, const Quad& quad, int least_green) {
  const Quad top_left = {quad[0], Lerp(quad[0], quad[1], 0.5), Lerp(quad[0], quad[2], 0.5),
                         Lerp(quad[0], quad[3], 0.5)};
  int misplaced = 0;
  int green = 0;
  for (int y = 0; y < picture.GetHeight(); ++y) {
    for (int x = 0; x < picture.GetWidth(); ++x) {
      const host::Rgb8 pixel = picture.GetPixel(x, y);
      const bool on_card = std::max(pixel.g, pixel.b) > pixel.r + 20;
      const double depth = DepthInside(quad, x + 0.5, y + 0.5);
      misplaced += on_card ? depth < -1 : depth > 1;
      if (pixel.g <= pixel.b + 20) continue;
      ++green;
      misplaced += DepthInside(top_left, x + 0.5, y + 0.5) < 0;
    }
  }
  EXPECT_EQ(misplaced, 0);
  EXPECT_GT(green, least_green);
}

}  // namespace kavel
