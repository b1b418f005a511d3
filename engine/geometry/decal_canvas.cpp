/*
 * Rasterizes antialiased strokes by measuring how far each pixel centre lies from a stroke's
 * centre line. The stroke methods convert centimetres to pixels and pass a coverage function to
 * InkBox or InkSpan, which visit the pixels inside the clip and darken them. Screws and grilles
 * are composed of these strokes.
 */
#include "engine/geometry/decal_canvas.h"

#include <algorithm>
#include <cmath>

namespace kavel {
namespace {

double LengthOf(double x, double y) {
  return std::sqrt(x * x + y * y);
}

// Converts a position to a pixel index clamped to the limits.
int ClampedPixel(double position, int least, int most) {
  // Limiting the value before the cast keeps huge positions from overflowing int. A NaN fails the
  // comparison and gives `least`.
  return position > least ? static_cast<int>(std::min<double>(position, most)) : least;
}

}  // namespace

// Draws the pixels of a row whose centres lie in or next to [`left`, `right`].
template <class Coverage>
void DecalCanvas::InkSpan(int row, double left, double right, const Coverage& coverage) {
  // `end` is exclusive: a span from 2.3 to 4.6 visits pixels 2, 3 and 4.
  const int end = ClampedPixel(std::ceil(right), clip_.x0, clip_.x1);
  // Rows are contiguous, one byte per pixel. The clip must lie within the image, as no other bound
  // is checked here.
  std::uint8_t* pixels = image_.pixels.data() + static_cast<std::size_t>(row) * image_.width;
  for (int x = ClampedPixel(std::floor(left), clip_.x0, clip_.x1); x < end; ++x) {
    const double ink = coverage(x + 0.5, row + 0.5);
    if (!(ink > 0)) continue;
    // Coverage of 1 or more gives black, and 0.25 gives 191. The minimum below keeps crossing
    // strokes from lightening each other.
    const auto grey = static_cast<std::uint8_t>(std::lround((1 - std::min(ink, 1.0)) * 255));
    pixels[x] = std::min(pixels[x], grey);
  }
}

// Visits the rows of a pixel box; the coverage function decides which of its pixels get ink.
template <class Coverage>
void DecalCanvas::InkBox(const Point2& low, const Point2& high, const Coverage& coverage) {
  const int end = ClampedPixel(std::ceil(high.y), clip_.y0, clip_.y1);
  for (int y = ClampedPixel(std::floor(low.y), clip_.y0, clip_.y1); y < end; ++y) {
    InkSpan(y, low.x, high.x, coverage);
  }
}

void DecalCanvas::StrokeRoundedRect(const DecalArea& area, double width, double radius) {
  const Point2 low = ToPixels({area.x0, area.y0});
  const Point2 high = ToPixels({area.x1, area.y1});
  const Point2 centre = {(low.x + high.x) / 2, (low.y + high.y) / 2};
  const double half = width * scale_.line / 2;
  // Half extents, measured to the stroke's centre line.
  const double ex = (high.x - low.x) / 2 - half;
  const double ey = (high.y - low.y) / 2 - half;
  // Skips shapes no larger than their own stroke. The negated test also rejects NaN.
  if (!(ex > 0 && ey > 0)) return;
  // The radius is given for the outer edge, so half the stroke is taken off: 0.3 cm at 20 pixels
  // per cm with a 2 pixel stroke gives 5.
  const double corner = std::clamp(radius * scale_.pixels_per_cm - half, 0.0, std::min(ex, ey));
  // Ink fades out over one pixel around the stroke's edge. For a 2 pixel stroke, coverage is 1 at
  // distance 0.5, 0.5 at distance 1 and 0 at 1.5.
  const double reach = half + 0.5;
  const auto coverage = [&](double px, double py) {
    // Signed distance to the rounded outline, negative inside. Only the part beyond the straight
    // sides, where both values are positive, is measured radially.
    const double qx = std::fabs(px - centre.x) - (ex - corner);
    const double qy = std::fabs(py - centre.y) - (ey - corner);
    const double distance =
        LengthOf(std::max(qx, 0.0), std::max(qy, 0.0)) + std::min(std::max(qx, qy), 0.0) - corner;
    return reach - std::fabs(distance);
  };
  const int end = ClampedPixel(std::ceil(high.y + 1), clip_.y0, clip_.y1);
  for (int y = ClampedPixel(std::floor(low.y - 1), clip_.y0, clip_.y1); y < end; ++y) {
    // Between the corners and clear of the top and bottom strokes, only the two sides can have
    // ink, so the empty interior is not visited.
    const bool sides_alone = std::fabs(y + 0.5 - centre.y) < ey - std::max(corner, reach);
    if (sides_alone) {
      InkSpan(y, centre.x - ex - reach, centre.x - ex + reach, coverage);
      InkSpan(y, centre.x + ex - reach, centre.x + ex + reach, coverage);
    } else {
      InkSpan(y, low.x - 1, high.x + 1, coverage);
    }
  }
}

void DecalCanvas::StrokeCircle(const Point2& centre, double radius, double width) {
  const Point2 c = ToPixels(centre);
  const double half = width * scale_.line / 2;
  const double outer = radius * scale_.pixels_per_cm;
  // The ring stays inside the radius: an outer radius of 10 with a 2 pixel stroke has its centre
  // line at 9.
  const double middle = outer - half;
  if (!(middle > 0)) return;
  InkBox({c.x - outer - 1, c.y - outer - 1}, {c.x + outer + 1, c.y + outer + 1},
         [&](double px, double py) {
           return half + 0.5 - std::fabs(LengthOf(px - c.x, py - c.y) - middle);
         });
}

void DecalCanvas::StrokeSegment(const Point2& a, const Point2& b, double width_pixels) {
  const Point2 start = ToPixels(a);
  const Point2 end = ToPixels(b);
  const double dx = end.x - start.x;
  const double dy = end.y - start.y;
  const double squared = dx * dx + dy * dy;
  const double reach = width_pixels / 2 + 0.5;
  InkBox({std::min(start.x, end.x) - reach, std::min(start.y, end.y) - reach},
         {std::max(start.x, end.x) + reach, std::max(start.y, end.y) + reach},
         [&](double px, double py) {
           const double along = (px - start.x) * dx + (py - start.y) * dy;
           // Finds the nearest point on the segment. Clamping it to the ends makes the round caps,
           // and a segment of zero length becomes a dot instead of dividing by zero.
           const double t = squared > 0 ? std::clamp(along / squared, 0.0, 1.0) : 0;
           return reach - LengthOf(px - start.x - t * dx, py - start.y - t * dy);
         });
}

void DecalCanvas::DrawScrew(const Point2& centre, double radius) {
  const double arm = 0.6 * radius;
  StrokeCircle(centre, radius, 1);
  StrokeSegment({centre.x - arm, centre.y}, {centre.x + arm, centre.y});
  StrokeSegment({centre.x, centre.y - arm}, {centre.x, centre.y + arm});
}

void DecalCanvas::DrawGrille(const DecalArea& area) {
  // Enlarge the slots if the resolution is too low for small ones.
  const double unit = std::max(5 / (0.9 * scale_.pixels_per_cm), 1.0);
  // Keeps rows at least 5 pixels apart: at 2 pixels per cm, `unit` is about 2.78 and the pitch 2.5
  // cm. From about 5.6 pixels per cm, `unit` stays 1.
  const double pitch = 0.9 * unit;
  const double slot = 0.55 * unit;
  const double width = area.Width();
  const double height = area.Height();
  // The minimum height leaves room for two rows.
  if (!(width >= 3 * unit && height >= 1.8 * unit)) return;
  const int columns = std::max(1, static_cast<int>(std::lround(width / (4.5 * unit))));
  // The last row needs no gap below it, so one gap is added to the height. With `unit` 1, a height
  // of 5 gives 5 rows that take up 4.15, leaving 0.425 above and below.
  const int rows = static_cast<int>(std::floor((height + pitch - slot) / pitch));
  const double top = area.y0 + (height - ((rows - 1) * pitch + slot)) / 2;
  for (int r = 0; r < rows; ++r) {
    const double y = top + r * pitch;
    for (int c = 0; c < columns; ++c) {
      // Each slot is inset at both ends, which leaves a gap of 0.12 units between columns.
      const double left = area.x0 + width * c / columns + 0.06 * unit;
      const double right = area.x0 + width * (c + 1) / columns - 0.06 * unit;
      StrokeRoundedRect({left, y, right, y + slot}, 1, 0.08 * unit);
    }
  }
}

}  // namespace kavel
