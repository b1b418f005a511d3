// The lines, rings and arrows of a test card, evaluated at one point. Any thread; no allocation.
#pragma once

#include <array>

#include "engine/card/card_layout.h"
#include "engine/math/vector3d.h"

namespace kavel {

// In card pixels from the top-left corner, y downwards. The footprint is the size of one output
// sample; edges are anti-aliased over that distance.
struct CardPoint {
  double x = 0;
  double y = 0;
  double footprint = 1;
};

// The background with grid, rings, diagonals, centre cross and arrows, in that order.
Rgb SampleCardGeometry(const CardLayout& layout, const CardPoint& at);

using CardTriangle = std::array<Point2, 3>;

// The distance to the triangle's boundary, negative inside. Either winding will do.
double TriangleSignedDistance(const CardTriangle& triangle, const Point2& point);

// Mixes `over` into `colour`. The coverage is clamped to 0..1, and NaN counts as 0.
inline void BlendOver(Rgb& colour, const Rgb& over, double coverage) {
  if (coverage > 0) colour = MixColours(colour, over, coverage < 1 ? coverage : 1);
}

}  // namespace kavel
