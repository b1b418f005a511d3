// The texture of a projector's body: its six faces side by side, 2 cm apart. In centimetres from
// the texture's upper left corner. Plain values; safe on any thread.
#pragma once

#include <algorithm>
#include <array>

namespace kavel {

struct AtlasPanel {
  double left = 0;
  double right = 0;
  double top = 0;
  double bottom = 0;
};

enum CasingFace { kFrontFace, kBackFace, kRightFace, kLeftFace, kTopFace, kBottomFace };

struct CasingAtlas {
  double width = 0;
  double height = 0;
  std::array<AtlasPanel, 6> panels;  // by CasingFace
};

// For a body of that size in metres.
inline CasingAtlas LayOutCasing(double width, double height, double depth) {
  // The front stands above the back, beside them the two sides, and the top and the bottom below.
  const double w = 100 * width, h = 100 * height, d = 100 * depth;
  return {w + std::max(w, d) + 6,
          2 * h + d + 8,
          {{{2, w + 2, 2, h + 2},
            {2, w + 2, h + 4, 2 * h + 4},
            {w + 4, w + d + 4, 2, h + 2},
            {w + 4, w + d + 4, h + 4, 2 * h + 4},
            {2, w + 2, 2 * h + 6, 2 * h + d + 6},
            {w + 4, 2 * w + 4, 2 * h + 6, 2 * h + d + 6}}}};
}

}  // namespace kavel
