#include "data/lens_figures.h"

#include <cmath>
#include <numbers>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/placement/shift_region.h"

namespace kavel {
namespace {

// The outline is slightly larger than the pictures at the shift limits.
std::vector<Point2> ImageCircle(const Entry& lens, double aspect) {
  constexpr double kHair = 1e-4;
  const std::string shape = lens.Text("circle");
  const std::vector<double> shift = lens.Numbers("shift", 2);
  const double up = shift[0] / 100 * aspect + kHair, aside = shift[1] / 100 + kHair;
  if (shape == "diamond") return CustomShiftZone({up, up, aside, aside, aspect});

  const double x = 0.5 + kHair, y = aspect / 2 + kHair;
  if (shape == "cross") {
    const double far_x = 0.5 + aside, far_y = aspect / 2 + up;
    return {{-x, -far_y}, {x, -far_y}, {x, -y}, {far_x, -y}, {far_x, y},   {x, y},
            {x, far_y},   {-x, far_y}, {-x, y}, {-far_x, y}, {-far_x, -y}, {-x, -y}};
  }
  if (shape != "round") lens.Get("circle").Fail("no such shape: " + shape);
  constexpr int kCorners = 32;
  const double radius = std::hypot(0.5, aspect / 2 + up) / std::cos(std::numbers::pi / kCorners);
  std::vector<Point2> points;
  for (int i = 0; i < kCorners; ++i) {
    const double angle = 2 * std::numbers::pi * i / kCorners;
    points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
  }
  return points;
}

}  // namespace

double Rounded(double value, int digits) {
  return *ReadNumber(FixedNumberText(value, digits));
}

std::string ImageCircleText(const Entry& lens, double aspect) {
  OrderedJson polygon = OrderedJson::array();
  for (const Point2& point : ImageCircle(lens, aspect)) {
    polygon.push_back({{"x", Rounded(point.x, 6)}, {"y", Rounded(point.y, 6)}});
  }
  return polygon.dump();
}

ThrowFormulas FormulasOf(double ratio, double offset) {
  if (offset == 0) return {};
  const auto number = [](double value) {
    std::string text = ShortNumberText(value);
    if (const std::size_t point = text.find('.'); point != text.npos) text[point] = ',';
    return text;
  };
  return {number(ratio) + "-" + number(offset) + "/SW",
          number(ratio) + "*L/(L+" + number(offset) + ")"};
}

std::string LensTypeOf(double shortest, double longest) {
  const std::string kind = shortest < 0.5   ? "Ultra-short throw"
                           : shortest < 1.0 ? "Short throw"
                           : longest < 2.5  ? "Standard"
                                            : "Long throw";
  return kind + (shortest == longest ? ", fixed" : " zoom");
}

}  // namespace kavel
