// The texture atlas of a projector body: its six faces laid out 2 cm apart. Coordinates are in
// centimetres from the texture's upper left corner. Plain values; thread-safe.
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
  std::array<AtlasPanel, 6> panels;  // indexed by CasingFace
};

// The body's size is in metres.
inline CasingAtlas LayOutCasing(double width, double height, double depth) {
  // The front is above the back, the two sides are next to them, and top and bottom are below.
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
