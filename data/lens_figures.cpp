/*
 * Computes lens figures as text: the outline that a shifted picture can reach, throw-ratio
 * formulas and a type label. The outline is measured in picture widths, so vertical percentages,
 * which refer to picture height, are multiplied by the aspect. An unknown circle shape or formula
 * raises an error at its source line.
 */
#include "data/lens_figures.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/placement/shift_region.h"

namespace kavel {
namespace {

// The area that a picture of `half_size` sweeps while its shift stays inside an ellipse with the
// semi-axes `travel`: a rectangle with rounded corners.
std::vector<Point2> RoundZone(Point2 half_size, Point2 travel) {
  constexpr int kSegmentsPerCorner = 7;
  constexpr Point2 kCorners[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  std::vector<Point2> points;
  for (int corner = 0; corner < 4; ++corner) {
    for (int i = 0; i <= kSegmentsPerCorner; ++i) {
      // Corner 0 covers 0 to 90 degrees, corner 1 covers 90 to 180 and so on; the straight edges
      // come from joining one arc's end to the next one's start. The factor 1.0 prevents integer
      // division.
      const double angle = (corner + 1.0 * i / kSegmentsPerCorner) * std::numbers::pi / 2;
      points.push_back({kCorners[corner].x * half_size.x + travel.x * std::cos(angle),
                        kCorners[corner].y * half_size.y + travel.y * std::sin(angle)});
    }
  }
  return points;
}

// The outline is slightly larger than the pictures at the shift limits.
std::vector<Point2> ImageCircle(const Entry& lens, double aspect) {
  constexpr double kMargin = 1e-4;
  const std::string shape = lens.Choice("circle", {"diamond", "cross", "round"});
  const std::vector<double> shift = lens.Numbers("shift", 2);
  // With an aspect of 0.625, a vertical shift of 60 percent becomes 0.6 * 0.625 = 0.375, with the
  // margin 0.3751.
  const double up = shift[0] / 100 * aspect + kMargin, aside = shift[1] / 100 + kMargin;
  if (shape == "diamond") return CustomShiftZone({up, up, aside, aside, aspect});

  const double x = 0.5 + kMargin, y = aspect / 2 + kMargin;
  if (shape == "cross") {
    // The shift acts along one axis at a time here, so the area is a tall and a wide rectangle
    // that overlap.
    const double far_x = 0.5 + aside, far_y = aspect / 2 + up;
    return {{-x, -far_y}, {x, -far_y}, {x, -y}, {far_x, -y}, {far_x, y},   {x, y},
            {x, far_y},   {-x, far_y}, {-x, y}, {-far_x, y}, {-far_x, -y}, {-x, -y}};
  }
  return RoundZone({x, y}, {aside, up});
}

std::string DecimalCommaText(double value) {
  std::string text = ShortNumberText(value);
  std::ranges::replace(text, '.', ',');
  return text;
}

// The throw ratio of a very large picture, as the maker writes it.
std::string RatioTerm(const Entry& lens, double ratio, int columns, int rows) {
  const std::string base = lens.Text("formula", "width");
  if (base == "width") return DecimalCommaText(ratio);
  if (base != "diagonal") lens.Get("formula").Fail("no such formula: " + base);
  // Converts the ratio from width to diagonal: 1.2 on 1920 x 1200 pixels becomes 1.2 * 1920 /
  // 2264.16 = 1.0176.
  return DecimalCommaText(Rounded(ratio * columns / std::hypot(columns, rows), 4)) +
         "*RACINE(RMH*MH+RMV*MV)/" + std::to_string(columns);
}

}  // namespace

double Rounded(double value, int digits) {
  return *ReadNumber(FixedNumberText(value, digits));
}

std::string ImageCircleText(const Entry& lens, double aspect) {
  // Handled first, because the Choice in ImageCircle does not accept "none".
  if (lens.Text("circle") == "none") return "";
  OrderedJson polygon = OrderedJson::array();
  for (const Point2& point : ImageCircle(lens, aspect)) {
    polygon.push_back({{"x", Rounded(point.x, 6)}, {"y", Rounded(point.y, 6)}});
  }
  return polygon.dump();
}

ThrowFormulas FormulasOf(const Entry& lens, double ratio, int columns, int rows) {
  const double offset = lens.Number("offset", 0);
  if (offset == 0) return {};
  const std::string term = RatioTerm(lens, ratio, columns, rows), metres = DecimalCommaText(offset);
  // Both forms agree: with ratio 1.2 and offset 0.05, a width of 2 gives 1.2 - 0.05 / 2 = 1.175,
  // and the matching distance 2.35 gives 1.2 * 2.35 / 2.4 = 1.175.
  return {term + "-" + metres + "/SW", term + "*L/(L+" + metres + ")"};
}

std::string LensTypeOf(double shortest, double longest) {
  // The first match wins, and a limit belongs to the longer class: 0.5 is a short throw, and 1.5
  // to 2.5 is a long throw.
  const std::string kind = shortest < 0.5   ? "Ultra-short throw"
                           : shortest < 1.0 ? "Short throw"
                           : longest < 2.5  ? "Standard"
                                            : "Long throw";
  return kind + (shortest == longest ? ", fixed" : " zoom");
}

}  // namespace kavel
