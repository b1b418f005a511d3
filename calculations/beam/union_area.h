// The area of a union of convex polygons. Pure; thread-safe.
#pragma once

#include <span>

#include "engine/placement/polygon.h"

namespace kavel {

// The result is exact. Either winding is accepted; a polygon that is not finite is ignored.
double UnionAreaOfConvexPolygons(std::span<const Polygon> polygons);

}  // namespace kavel
