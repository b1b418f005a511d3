// What the overlays that the user can move and resize in a view have in common: the projectors'
// dock and the luma map's legend. Plain values, in view pixels.
#pragma once

#include <cstdint>

#include "engine/math/vector3d.h"
#include "plugin/base/preferences.h"

namespace kavel {

struct LegendLayout {
  bool valid = false;
  ViewRange range;  // in which the top left corner may lie
  Point2 position;  // of the top left corner
  double width = 0;
  double height = 0;
};

enum class OverlayHit : std::int32_t { kNone = 0, kBox = 1, kGrip = 2 };

}  // namespace kavel
