/*
 * Places the gobo's square on the card in UV units and chooses its texture size.
 */
#include "engine/card/gobo.h"

#include <algorithm>
#include <cmath>

#include "engine/math/counts.h"

namespace kavel {

CardWindow GoboWindow(const GoboSquare& gobo, double aspect) {
  // V counts card heights, not widths: at an aspect of 2, a side of 0.5 spans 0.25 in v.
  const double height = gobo.side / (aspect > 0 ? aspect : 1);
  return {gobo.u0, gobo.v0, gobo.u0 + gobo.side, gobo.v0 + height};
}

std::int32_t GoboEdge(std::int32_t card_width, bool for_render, double side) {
  // A side of 0.5 on a 1920-pixel card gives 960.
  const std::int32_t edge = NearestCount(std::ceil(side * std::max(card_width, 16)));
  return std::clamp(edge, 256, for_render ? 8192 : 2048);
}

}  // namespace kavel
