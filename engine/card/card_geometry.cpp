/*
 * Finds the colour of one sample by painting the card's elements over the background, each
 * weighted by how far it covers the sample. SampleCardGeometry makes a painter for the sample and
 * calls its steps in a fixed order, in which later elements cover earlier ones. A step looks only
 * at the grid lines, ring or arrows nearest to the sample, found by rounding, so the cost does not
 * grow with their number. Coverage is a distance divided by the footprint; arrows take theirs from
 * TriangleSignedDistance.
 */
#include "engine/card/card_geometry.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "engine/math/unit_range.h"

namespace kavel {
namespace {

double Norm(double x, double y) {
  return std::sqrt(x * x + y * y);
}

// The card edge that a coordinate is near to, with the direction that leads into the card.
struct NearEdge {
  double position;
  double inwards;
};

// A coordinate beyond the edge also counts as near it. Where the two bands overlap on a small
// card, the top or left edge wins.
std::optional<NearEdge> EdgeWithin(double band, double coordinate, double extent) {
  if (coordinate < band) return NearEdge{0, 1};
  if (coordinate > extent - band) return NearEdge{extent, -1};
  return std::nullopt;
}

// Arrows are isosceles, with a base two thirds of their length wide.
CardTriangle TopOrBottomArrow(const NearEdge& edge, double x, double length) {
  const double base = edge.position + edge.inwards * length;
  return {{{x, edge.position}, {x - length / 3, base}, {x + length / 3, base}}};
}

CardTriangle LeftOrRightArrow(const NearEdge& edge, double y, double length) {
  const double base = edge.position + edge.inwards * length;
  return {{{edge.position, y}, {base, y - length / 3}, {base, y + length / 3}}};
}

CardTriangle CornerArrow(const Point2& corner, const Point2& centre, double length) {
  const double distance = std::max(Norm(corner.x - centre.x, corner.y - centre.y), 1e-9);
  const Point2 out = {(corner.x - centre.x) / distance, (corner.y - centre.y) / distance};
  const Point2 base = {corner.x - out.x * length, corner.y - out.y * length};
  // The outward direction turned by a right angle and a third of the length long, which gives the
  // base the same two-thirds width as on the other arrows.
  const Point2 across = {-out.y * (length / 3), out.x * (length / 3)};
  return {{corner, {base.x + across.x, base.y + across.y}, {base.x - across.x, base.y - across.y}}};
}

// A cheap lower bound of the distance to a triangle; 0 inside its bounding box.
double GapToBounds(const CardTriangle& t, const Point2& p) {
  const auto [left, right] = std::minmax({t[0].x, t[1].x, t[2].x});
  const auto [top, bottom] = std::minmax({t[0].y, t[1].y, t[2].y});
  // Off a corner of the box, with gaps of 3 and 4, this gives 4 where the true distance is at
  // least 5, so skipping by it loses no arrow.
  return std::max({left - p.x, p.x - right, top - p.y, p.y - bottom, 0.0});
}

// Paints the elements of the card, one after another, over the colour of a single sample.
class GeometryPainter {
 public:
  GeometryPainter(const CardLayout& layout, const CardPoint& at)
      : layout_(layout),
        at_(at),
        centre_{layout.width / 2, layout.height / 2},
        odd_lines_(HasOddLines(layout)),
        colour_(layout.backgroundColour) {}

  const Rgb& Colour() const { return colour_; }

  void PaintGrid() {
    PaintCross(NearestGridLine(at_.x, centre_.x), NearestGridLine(at_.y, centre_.y),
               layout_.gridColour);
  }

  void PaintCircles() {
    const double spacing = layout_.gridStep * (layout_.circleSkip + 1.0);
    const double radius = Norm(at_.x - centre_.x, at_.y - centre_.y);
    const double ring = std::round(radius / spacing);
    const double coverage = LineCoverage(std::abs(radius - ring * spacing));
    // Ring 0 is the centre point itself and is not drawn. The negated test also rejects a NaN
    // coverage.
    if (!(coverage > 0 && ring > 0)) return;
    // The last ring is the first to reach the corners: half a diagonal of 1132 and a spacing of
    // 200 give ring 6.
    if (ring > std::ceil(Norm(centre_.x, centre_.y) / spacing)) return;
    const std::size_t index = static_cast<std::size_t>(ring - 1) % layout_.circleColours.size();
    BlendOver(colour_, layout_.circleColours[index], coverage);
  }

  void PaintDiagonals() {
    const double w = layout_.width;
    const double h = layout_.height;
    const double falling = std::abs(w * at_.y - h * at_.x);
    const double rising = std::abs(h * at_.x + w * at_.y - w * h);
    // Dividing by the diagonal's length turns both line equations into distances. Blending once,
    // with the smaller one, keeps the crossing from being painted twice.
    const double distance = std::min(falling, rising) / std::max(Norm(w, h), 1e-9);
    BlendOver(colour_, layout_.diagonalColour, LineCoverage(distance));
  }

  void PaintCentreCross() { PaintCross(centre_.x, centre_.y, layout_.centreCrossColour); }

  void PaintEdgeArrows() {
    const double length = layout_.arrowHeight / 2;
    const Rgb& fill = layout_.edgeArrowFillColour;
    if (const auto edge = EdgeWithin(Band(length), at_.y, layout_.height)) {
      const double x = NearestGridLine(at_.x, centre_.x);
      // A grid line may coincide with the card's side, as 960 - 8 * 120 = 0 does; an arrow there
      // would sit on the corner.
      if (x > 0.5 && x < layout_.width - 0.5) {
        PaintArrow(TopOrBottomArrow(*edge, Snap(x), length), fill);
      }
    }
    if (const auto edge = EdgeWithin(Band(length), at_.x, layout_.width)) {
      const double y = NearestGridLine(at_.y, centre_.y);
      if (y > 0.5 && y < layout_.height - 0.5) {
        PaintArrow(LeftOrRightArrow(*edge, Snap(y), length), fill);
      }
    }
  }

  void PaintCentreArrows() {
    const double length = layout_.arrowHeight;
    if (const auto edge = EdgeWithin(Band(length), at_.y, layout_.height)) {
      PaintArrow(TopOrBottomArrow(*edge, Snap(centre_.x), length), layout_.arrowFillColour);
    }
    if (const auto edge = EdgeWithin(Band(length), at_.x, layout_.width)) {
      PaintArrow(LeftOrRightArrow(*edge, Snap(centre_.y), length), layout_.arrowFillColour);
    }
  }

  void PaintCornerArrows() {
    const double length = layout_.arrowHeight;
    const auto x = EdgeWithin(Band(length), at_.x, layout_.width);
    const auto y = EdgeWithin(Band(length), at_.y, layout_.height);
    if (!x || !y) return;
    PaintArrow(CornerArrow({x->position, y->position}, centre_, length), layout_.arrowFillColour);
  }

 private:
  static bool HasOddLines(const CardLayout& layout) {
    // Without this, a width of 0.25 would round to 0 and count as even.
    if (layout.lineWidth < 1.5) return true;
    const double half = std::round(layout.lineWidth) / 2;
    return half != std::floor(half);
  }

  // Lines of odd width are centred on a pixel, the others on a pixel edge, so that both are crisp.
  double Snap(double position) const {
    return odd_lines_ ? std::floor(position) + 0.5 : std::round(position);
  }

  // Counts from the centre, so one line runs through it. With a centre of 960 and a step of 100,
  // 1015 rounds to one step and gives 1060.
  double NearestGridLine(double coordinate, double centre) const {
    return centre + std::round((coordinate - centre) / layout_.gridStep) * layout_.gridStep;
  }

  // Not yet clamped to 0..1.
  double LineCoverage(double distance) const {
    // With width 1 and footprint 1, a distance of 0 gives 1, 0.5 gives 0.5 and 1 gives 0.
    return (layout_.lineWidth / 2 - distance) / at_.footprint + 0.5;
  }

  // How far from an edge an arrow of this length can still colour the sample.
  double Band(double length) const { return at_.footprint + length + layout_.arrowBorder; }

  void PaintCross(double x, double y, const Rgb& colour) {
    const double distance = std::min(std::abs(at_.x - Snap(x)), std::abs(at_.y - Snap(y)));
    BlendOver(colour_, colour, LineCoverage(distance));
  }

  void PaintArrow(const CardTriangle& arrow, const Rgb& fill) {
    const Point2 point = {at_.x, at_.y};
    const double reach = at_.footprint + layout_.arrowBorder;
    if (GapToBounds(arrow, point) > reach) return;
    const double distance = TriangleSignedDistance(arrow, point);
    if (distance > reach) return;
    // The border is painted as the whole arrow grown by the border's width; the fill then covers
    // the inside, which leaves only the rim.
    BlendOver(colour_, layout_.arrowBorderColour,
              (layout_.arrowBorder - distance) / at_.footprint + 0.5);
    BlendOver(colour_, fill, 0.5 - distance / at_.footprint);
  }

  const CardLayout& layout_;
  const CardPoint& at_;
  const Point2 centre_;
  const bool odd_lines_;
  Rgb colour_;
};

}  // namespace

Rgb SampleCardGeometry(const CardLayout& layout, const CardPoint& at) {
  // Grid, rings and edge arrows divide by the step, so they are left out when it is below 1 or
  // NaN.
  const bool has_grid = layout.gridStep >= 1;
  GeometryPainter painter(layout, at);
  if (layout.showGrid && has_grid) painter.PaintGrid();
  if (layout.showCircles && has_grid) painter.PaintCircles();
  if (layout.showDiagonals) painter.PaintDiagonals();
  if (layout.showCentreCross) painter.PaintCentreCross();
  if (layout.showEdgeArrows && has_grid) painter.PaintEdgeArrows();
  if (layout.showCentreArrows) painter.PaintCentreArrows();
  if (layout.showCornerArrows) painter.PaintCornerArrows();
  return painter.Colour();
}

double TriangleSignedDistance(const CardTriangle& triangle, const Point2& point) {
  double distance = std::numeric_limits<double>::infinity();
  bool left_of_all = true;
  bool right_of_all = true;
  for (std::size_t i = 0; i < 3; ++i) {
    const Point2& from = triangle[i];
    const Point2& to = triangle[(i + 1) % 3];
    const Point2 edge = {to.x - from.x, to.y - from.y};
    const Point2 p = {point.x - from.x, point.y - from.y};
    // Clamping keeps the nearest point between the ends of the side; the lower limit avoids 0 / 0
    // for a side of no length.
    const double along = ClampToUnit((p.x * edge.x + p.y * edge.y) /
                                     std::max(edge.x * edge.x + edge.y * edge.y, 1e-12));
    distance = std::min(distance, Norm(p.x - edge.x * along, p.y - edge.y * along));
    const double cross = edge.x * p.y - edge.y * p.x;
    left_of_all &= cross >= 0;
    right_of_all &= cross <= 0;
  }
  // An inner point lies on the same side of all three edges. For (0,0), (6,0), (0,6) and the point
  // (1,1) the products are 6, 24 and 6, so the result is -1.
  return left_of_all || right_of_all ? -distance : distance;
}

}  // namespace kavel
