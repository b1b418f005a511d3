// Points of a plane as JSON, without a change of unit. The readers throw the JSON library's errors.
// Any thread.
#pragma once

#include <span>
#include <vector>

#include "engine/base/json.h"
#include "engine/math/vector3d.h"

namespace kavel {

// [x, y]; further elements are ignored.
Point2 ReadPointJson(const Json& point);

// [[x, y], ...]. Null reads as an empty list.
std::vector<Point2> ReadPointListJson(const Json& points);
Json PointsToJson(std::span<const Point2> points);

}  // namespace kavel
