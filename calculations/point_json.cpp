/*
 * Converts points between [x, y] arrays and Point2, with the list functions working point by
 * point.
 */
#include "calculations/point_json.h"

namespace kavel {

Point2 ReadPointJson(const Json& point) {
  return {point.at(0).get<double>(), point.at(1).get<double>()};
}

std::vector<Point2> ReadPointListJson(const Json& points) {
  std::vector<Point2> list;
  for (const Json& point : points) list.push_back(ReadPointJson(point));
  return list;
}

Json PointsToJson(std::span<const Point2> points) {
  // Starting from an explicit array makes an empty span give [] and not null.
  Json list = Json::array();
  for (const Point2& point : points) list.push_back({point.x, point.y});
  return list;
}

}  // namespace kavel
