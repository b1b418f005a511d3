// The pixels of a window or a user area. All drawing is clipped; curved shapes are anti-aliased.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "host/dialogs/rect.h"
#include "host/pictures/text.h"
#include "host/values/vector.h"

namespace host {

// Components outside 0 to 1 are clamped.
Rgb8 ToRgb8(const Vector& colour);
// `a` at 0, `b` at 1.
Rgb8 Mix(Rgb8 a, Rgb8 b, double t);

// A position between pixels; whole numbers are pixel centres.
struct FinePoint {
  double x = 0;
  double y = 0;
};

class Surface {
 public:
  Surface() = default;
  Surface(Size size, Rgb8 colour);

  Rect Bounds() const { return {0, 0, size_.width, size_.height}; }
  const Rect& Clip() const { return clip_; }
  void SetClip(const Rect& clip) { clip_ = Intersection(clip, Bounds()); }

  void Fill(const Rect& rect, Rgb8 colour);
  void FillRounded(const Rect& rect, double radius, Rgb8 colour);
  void FillCircle(FinePoint centre, double radius, Rgb8 colour);
  void OutlineCircle(FinePoint centre, double radius, Rgb8 colour);
  // One pixel wide, with both ends, not anti-aliased.
  void Line(PixelPoint from, PixelPoint to, Rgb8 colour);
  // With round ends.
  void Stroke(FinePoint from, FinePoint to, double width, Rgb8 colour);
  void Text(const String& text, PixelPoint baseline_start, Font& font, Rgb8 colour);
  // Scales `source` of the bitmap into `target`, blended by its alpha over `ground`.
  void Bitmap(const BaseBitmap& bitmap, const Rect& source, const Rect& target, Rgb8 ground);
  void Copy(const Surface& source, PixelPoint to);

  // Black outside.
  Rgb8 Pixel(PixelPoint at) const;
  // Null for an empty rectangle or when the bitmap cannot be allocated.
  std::unique_ptr<BaseBitmap> ToBitmap(const Rect& part) const;

 private:
  std::uint32_t* Row(int y) { return pixels_.data() + std::size_t(y) * size_.width; }
  const std::uint32_t* Row(int y) const { return pixels_.data() + std::size_t(y) * size_.width; }
  // Paints where `distance(x, y)`, the signed distance from the outline in pixels, is negative.
  template <class Distance>
  void Shade(const Rect& bounds, Rgb8 colour, const Distance& distance);
  void Stamp(const TextMask& mask, PixelPoint at, std::uint32_t colour);

  Size size_;
  Rect clip_;
  std::vector<std::uint32_t> pixels_;  // 0x00RRGGBB
};

}  // namespace host
