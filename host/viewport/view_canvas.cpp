/*
 * Turns camera-space and pixel-space shapes into triangles on a Canvas. World shapes are first cut
 * at the near distance, then Project gives each corner its pixel position, nearness and weight,
 * and FillFan splits the outline into triangles. Lines take the same path after FillStroke has
 * widened them to thin rectangles. Screen-space shapes skip the cutting and projecting and turn
 * the depth test off, so they must be drawn after the world shapes they are to cover.
 */
#include "host/viewport/view_canvas.h"

#include <cmath>

#include "host/loop/parallel.h"
#include "host/pictures/text.h"

namespace host {
namespace {

// Neutral, and dark enough for white lines.
const Vector kTopOfPicture = Vector(0.42);
const Vector kBottomOfPicture = Vector(0.25);

// Enough for a quad after clipping, which can cut each of its sides.
constexpr int kMostCorners = 8;

// A share of 0 gives `a` and 1 gives `b`. It is applied in camera space, before the perspective
// division, where colours and texture coordinates still change linearly along an edge.
PaintedCorner Between(const PaintedCorner& a, const PaintedCorner& b, double share) {
  return {a.point + (b.point - a.point) * share, a.colour + (b.colour - a.colour) * share,
          a.u + (b.u - a.u) * share, a.v + (b.v - a.v) * share};
}

}  // namespace

// The canvas reaches to the frame's right and bottom edges instead of having its width and height,
// so view pixels need no offset: a frame from 80 to 560 gets a canvas 560 wide.
ViewCanvas::ViewCanvas(const Projection& projection, const ViewFrame& frame, double nearest)
    : projection_(projection),
      nearest_(nearest),
      canvas_(frame.right, frame.bottom, kTopOfPicture, kBottomOfPicture) {}

void ViewCanvas::FillSamples(const std::function<std::optional<Seen>(double x, double y)>& look) {
  // Rows run in parallel and each writes only its own samples, but `look` is called from several
  // threads at once and must allow that. An empty answer leaves the sample as it was.
  ForEachIndex(canvas_.GetRows(), [&](int row) {
    for (int column = 0; column < canvas_.GetColumns(); ++column) {
      const std::optional<Seen> seen =
          look((column + 0.5) / Canvas::kFineness, (row + 0.5) / Canvas::kFineness);
      if (seen) canvas_.SetSample(column, row, NearnessAt(seen->depth), seen->colour);
    }
  });
}

// In perspective the depth must not be zero, which is why callers cut at the near distance first.
// The absolute value makes a positive lift bring the corner closer in both projections: at depth
// 100 with lift 0.01, nearness goes from 0.01 to 0.0101 in perspective and from -100 to -99 in
// parallel. The weight ignores the lift, so a bias does not shift the texture.
CanvasCorner ViewCanvas::Project(const PaintedCorner& corner, double lift) const {
  const Vector place = projection_.CameraToScreen(corner.point);
  const double depth = corner.point.z;
  const double nearness = NearnessAt(depth);
  return {.x = place.x,
          .y = place.y,
          .nearness = nearness + std::abs(nearness) * lift,
          .weight = projection_.IsParallel() ? 1 : 1 / depth,
          .colour = corner.colour,
          .u = corner.u,
          .v = corner.v};
}

void ViewCanvas::FillFan(std::span<const CanvasCorner> corners, const CanvasPaint& paint) {
  // Needs a convex outline with its corners in order. Fewer than three corners draw nothing, which
  // covers polygons that were cut away completely.
  for (std::size_t i = 2; i < corners.size(); ++i) {
    canvas_.FillTriangle({corners[0], corners[i - 1], corners[i]}, paint);
  }
}

void ViewCanvas::FillPolygon(std::span<const PaintedCorner> corners, const PaintedLook& look) {
  std::array<CanvasCorner, kMostCorners> seen;
  std::size_t count = 0;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const PaintedCorner& corner = corners[i];
    const PaintedCorner& next = corners[(i + 1) % corners.size()];
    const double ahead = corner.point.z - nearest_;
    const double next_ahead = next.point.z - nearest_;
    if (ahead >= 0) seen[count++] = Project(corner, look.lift);
    // The side crosses the near plane, so the divisor cannot be zero. With the plane at 2, a
    // corner at depth 1 and the next at 5, the share is -1 / (-1 - 3) = 0.25 and the cut lies at
    // depth 2.
    if ((ahead >= 0) != (next_ahead >= 0)) {
      const PaintedCorner cut = Between(corner, next, ahead / (ahead - next_ahead));
      seen[count++] = Project(cut, look.lift);
    }
  }
  FillFan(std::span(seen).first(count), {look.texture, look.opacity, look.depth_test, look.linear});
}

void ViewCanvas::DrawLine(const Vector& from, const Vector& to, const Vector& colour,
                          const PaintedLook& look) {
  PaintedCorner a = {from, colour};
  PaintedCorner b = {to, colour};
  // With the nearer end first, only `a` can need cutting. Swapping is harmless because both ends
  // have the same colour.
  if (a.point.z > b.point.z) std::swap(a, b);
  if (!(b.point.z > nearest_)) return;
  if (a.point.z < nearest_) {
    a = Between(a, b, (nearest_ - a.point.z) / (b.point.z - a.point.z));
  }
  FillStroke(Project(a, look.lift), Project(b, look.lift),
             {nullptr, look.opacity, look.depth_test});
}

// One pixel wide, and half a pixel longer at both ends so that strokes close their corners.
void ViewCanvas::FillStroke(const CanvasCorner& from, const CanvasCorner& to,
                            const CanvasPaint& paint) {
  const double length = std::hypot(to.x - from.x, to.y - from.y);
  // (x, y) is half a pixel along the line and (-y, x) half a pixel across it. A line without
  // length gets a horizontal direction and becomes a square of one pixel.
  const double x = length > 0 ? (to.x - from.x) / length / 2 : 0.5;
  const double y = length > 0 ? (to.y - from.y) / length / 2 : 0;
  const auto moved = [](CanvasCorner corner, double dx, double dy) {
    corner.x += dx;
    corner.y += dy;
    return corner;
  };
  // The corners must go round the outline for the fan. From (2, 3) to (6, 3) they are (1.5, 3.5),
  // (1.5, 2.5), (6.5, 2.5) and (6.5, 3.5).
  const std::array<CanvasCorner, 4> outline = {moved(from, -x - y, -y + x),
                                               moved(from, -x + y, -y - x), moved(to, x + y, y - x),
                                               moved(to, x - y, y + x)};
  FillFan(outline, paint);
}

void ViewCanvas::FillScreenPolygon(std::span<const PaintedCorner> corners,
                                   const PaintedLook& look) {
  // Room for four corners, so callers must not pass more.
  std::array<CanvasCorner, 4> places;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const PaintedCorner& corner = corners[i];
    places[i] = {.x = corner.point.x,
                 .y = corner.point.y,
                 .colour = corner.colour,
                 .u = corner.u,
                 .v = corner.v};
  }
  FillFan(std::span(places).first(corners.size()), {look.texture, look.opacity, false});
}

void ViewCanvas::DrawScreenLine(const Vector& from, const Vector& to, const Vector& colour,
                                double opacity) {
  // Draw through the pixel centres.
  FillStroke({.x = from.x + 0.5, .y = from.y + 0.5, .colour = colour},
             {.x = to.x + 0.5, .y = to.y + 0.5, .colour = colour}, {nullptr, opacity, false});
}

void ViewCanvas::DrawScreenText(int x, int y, const String& text, const Vector& colour,
                                double opacity) {
  // The mask is made at the canvas's own fineness, so its samples match the canvas's one to one.
  const TextMask mask = DrawTextMask(text, Canvas::kFineness);
  canvas_.FillMask(x, y, mask.width, mask.coverage, colour, opacity);
}

}  // namespace host
