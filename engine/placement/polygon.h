// Polygons in the plane: containment, convexity, clipping, area. An outline closes itself and may
// run either way round unless a function says otherwise. Pure functions; safe on any thread.
#pragma once

#include <span>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

using Polygon = std::vector<Point2>;

// The corner after number `i`, which for the last one is the first.
inline Point2 NextCorner(std::span<const Point2> polygon, std::size_t i) {
  return polygon[i + 1 < polygon.size() ? i + 1 : 0];
}

// What counts as inside near an edge: with kStrict a point on an edge falls to either side, with
// kInclusive whatever lies within 1e-9 of an edge is inside.
enum class EdgeRule { kStrict, kInclusive };

bool PointInPolygon(std::span<const Point2> polygon, EdgeRule rule, Point2 point);

// An edge of the polygon may touch the rectangle or run along it, but not cross it.
bool RectInsidePolygon(std::span<const Point2> polygon, EdgeRule rule, Point2 centre,
                       Point2 half_size);

// Above 0 for a counter-clockwise outline.
double SignedArea(std::span<const Point2> polygon);

// The outline counter-clockwise; empty when it has no area or is not convex.
Polygon ConvexCcwPolygon(std::span<const Point2> polygon);

// Cuts away what lies to the right of the line from `from` to `to`. Nothing may be left.
void ClipPolygonByEdge(Polygon& polygon, Point2 from, Point2 to);

// Appends the corners counter-clockwise from the lower left.
void AppendRectCorners(std::vector<Point2>& points, Point2 centre, Point2 half_size);

Polygon TranslatedPolygon(std::span<const Point2> polygon, Point2 by);

// How far along the way from `from` to `to` its point nearest to `point` lies, from 0 to 1.
double NearestShareOfSegment(Point2 from, Point2 to, Point2 point);
Point2 NearestOnSegment(Point2 from, Point2 to, Point2 point);

double SquaredDistance(Point2 a, Point2 b);

// The mean of at least one point.
Point2 MeanPoint(std::span<const Point2> points);

}  // namespace kavel
