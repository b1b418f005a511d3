// The area that convex polygons cover together. Pure; safe on any thread.
#pragma once

#include <span>

#include "engine/placement/polygon.h"

namespace kavel {

// Exact. The outlines may run either way round; one with a point that is no number covers nothing.
double UnionAreaOfConvexPolygons(std::span<const Polygon> polygons);

}  // namespace kavel
