// 2D polygons: containment, convexity, clipping and area. Outlines are implicitly closed and may
// have either winding unless stated otherwise. Pure functions; thread-safe.
#pragma once

#include <span>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

using Polygon = std::vector<Point2>;

// Returns the corner after index `i`, wrapping around.
inline Point2 NextCorner(std::span<const Point2> polygon, std::size_t i) {
  return polygon[i + 1 < polygon.size() ? i + 1 : 0];
}

// How points on an edge are classified: kStrict may put them on either side, while kInclusive
// treats points within 1e-9 of an edge as inside.
enum class EdgeRule { kStrict, kInclusive };

bool PointInPolygon(std::span<const Point2> polygon, EdgeRule rule, Point2 point);

// An edge of the polygon may touch the rectangle or run along it, but not cross it.
bool RectInsidePolygon(std::span<const Point2> polygon, EdgeRule rule, Point2 centre,
                       Point2 half_size);

// Positive for a counter-clockwise outline.
double SignedArea(std::span<const Point2> polygon);

// Returns the outline wound counter-clockwise; empty if it has no area or is not convex.
Polygon ConvexCcwPolygon(std::span<const Point2> polygon);

// Removes the part to the right of the line from `from` to `to`. The polygon may become empty.
void ClipPolygonByEdge(Polygon& polygon, Point2 from, Point2 to);

// Reduces the outline to at most `most_corners` (3 or more) by repeatedly removing the corner that
// changes its area least. Sharp corners therefore stay, and a convex outline can only shrink.
Polygon ThinnedPolygon(std::span<const Point2> polygon, std::size_t most_corners);

// Appends the corners counter-clockwise from the lower left.
void AppendRectCorners(std::vector<Point2>& points, Point2 centre, Point2 half_size);

Polygon TranslatedPolygon(std::span<const Point2> polygon, Point2 by);

// Returns the point of the segment that is nearest to `point`.
Point2 NearestOnSegment(Point2 from, Point2 to, Point2 point);

double SquaredDistance(Point2 a, Point2 b);

// `points` must not be empty.
Point2 MeanPoint(std::span<const Point2> points);

}  // namespace kavel
