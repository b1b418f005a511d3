/*
 * Draws filled shapes into an RGB bitmap with an alpha channel. The shape methods work out one or
 * more horizontal spans per row, and FillSpan writes them through SetPixelRGBA. Rows are clipped
 * to the bitmap in the shape loops and columns in FillSpan, so shapes may lie partly or wholly
 * outside.
 */
#include "host/pictures/clip_map.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace host {
namespace {

int Ceiling(double v) {
  return static_cast<int>(std::ceil(v));
}
int Floor(double v) {
  return static_cast<int>(std::floor(v));
}

}  // namespace

std::unique_ptr<GeClipMap> GeClipMap::Alloc(int width, int height) {
  std::unique_ptr<GeClipMap> map(new GeClipMap);
  map->bitmap_ = BaseBitmap::Alloc(width, height);
  if (map->bitmap_ == nullptr || !map->bitmap_->AddAlpha()) return nullptr;
  return map;
}

Rgba8 GeClipMap::GetPixelRGBA(int x, int y) const {
  const Rgb8 colour = bitmap_->GetPixel(x, y);
  return {colour.r, colour.g, colour.b, bitmap_->GetAlpha(x, y)};
}

void GeClipMap::SetPixelRGBA(int x, int y, Rgba8 colour) {
  bitmap_->SetPixel(x, y, {colour.r, colour.g, colour.b});
  bitmap_->SetAlpha(x, y, colour.a);
}

void GeClipMap::FillSpan(int y, int first, int last, Rgba8 colour) {
  last = std::min(last, bitmap_->GetWidth() - 1);
  for (int x = std::max(first, 0); x <= last; ++x) SetPixelRGBA(x, y, colour);
}

void GeClipMap::FillRect(const PixelBox& box, Rgba8 colour) {
  const int last = std::min(box.y2, bitmap_->GetHeight() - 1);
  for (int y = std::max(box.y1, 0); y <= last; ++y) FillSpan(y, box.x1, box.x2, colour);
}

void GeClipMap::FillEllipse(const PixelBox& box, Rgba8 colour) {
  // The outline runs along the outer edges of the pixels at the box's sides.
  const double radius_x = (box.x2 - box.x1 + 1) / 2.0;
  const double radius_y = (box.y2 - box.y1 + 1) / 2.0;
  // Columns 2 to 5 give a middle of 3.5 and a radius of 2.
  const double middle_x = (box.x1 + box.x2) / 2.0;
  const double middle_y = (box.y1 + box.y2) / 2.0;
  const int last = std::min(box.y2, bitmap_->GetHeight() - 1);
  for (int y = std::max(box.y1, 0); y <= last; ++y) {
    // With four rows this runs -0.75, -0.25, 0.25, 0.75. It stays inside -1 to 1, so the root
    // below is real. In the first row of a 4 x 4 box at column 2, reach is about 1.32, which fills
    // columns 3 to 4.
    const double height = (y - middle_y) / radius_y;
    const double reach = radius_x * std::sqrt(1 - height * height);
    FillSpan(y, Ceiling(middle_x - reach), Floor(middle_x + reach), colour);
  }
}

void GeClipMap::FillPolygon(std::span<const PixelPoint> points, Rgba8 colour) {
  // A pixel is filled if its centre is inside the polygon; vertices lie on pixel corners.
  std::vector<double> crossings;
  for (int y = 0; y < bitmap_->GetHeight(); ++y) {
    crossings.clear();
    for (std::size_t i = 0; i < points.size(); ++i) {
      const PixelPoint& a = points[i];
      const PixelPoint& b = points[(i + 1) % points.size()];
      // Skips edges with both ends on the same side of the row's centre line. That includes
      // horizontal edges, so the division below is never by zero.
      if ((a.y <= y) == (b.y <= y)) continue;
      crossings.push_back(a.x + (b.x - a.x) * (y + 0.5 - a.y) / (b.y - a.y));
    }
    std::sort(crossings.begin(), crossings.end());
    for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
      // Fills between pairs of crossings, so overlapping parts follow the even-odd rule. Crossings
      // at 1.0 and 4.0 fill columns 1 to 3; a polygon starting at 4.0 continues at column 4
      // without overlap.
      FillSpan(y, Ceiling(crossings[i] - 0.5), Ceiling(crossings[i + 1] - 0.5) - 1, colour);
    }
  }
}

}  // namespace host
