/*
 * Draws in software into an array of 32-bit pixels. Rounded boxes, circles and strokes each
 * describe themselves by a signed distance to their edge, which Shade turns into coverage and
 * blends. Text is stamped from glyph masks, and bitmaps are scaled by averaging. Whatever writes
 * to the pixels after construction first limits itself to clip_, because Row does not do so for
 * it.
 */
#include "host/dialogs/surface.h"

#include <cmath>

namespace host {
namespace {

// Red is in bits 16 to 23, green in 8 to 15 and blue in 0 to 7; the top byte stays 0.
std::uint32_t Pack(Rgb8 colour) {
  return std::uint32_t(colour.r) << 16 | std::uint32_t(colour.g) << 8 | colour.b;
}

Rgb8 Unpack(std::uint32_t pixel) {
  return {std::uint8_t(pixel >> 16), std::uint8_t(pixel >> 8), std::uint8_t(pixel)};
}

// Red and blue share one multiplication. An alpha of 255 gives exactly `over`.
std::uint32_t Blend(std::uint32_t under, std::uint32_t over, std::uint32_t alpha) {
  // Stretches the range to 256 so that a shift can divide: 127 stays 127, 128 becomes 129 and 255
  // becomes 256.
  const std::uint32_t weight = alpha + (alpha >> 7);
  const auto mix = [&](std::uint32_t mask) {
    // The weights add up to 256, so no sum outgrows 32 bits or spills into the next channel. The
    // mask then drops the fractions, which would otherwise land between the channels.
    return ((over & mask) * weight + (under & mask) * (256 - weight)) >> 8 & mask;
  };
  return mix(0xFF00FF) | mix(0x00FF00);
}

// NaN becomes 0.
std::uint8_t ToByte(double fraction) {
  return fraction > 0 ? static_cast<std::uint8_t>(std::min(fraction, 1.0) * 255 + 0.5) : 0;
}

Rect Around(FinePoint centre, FinePoint reach) {
  // Limits the value before the cast, which is undefined for a double that does not fit an int.
  // fmax also replaces NaN by the lower limit.
  const auto pixel = [](double v) { return static_cast<int>(std::fmin(std::fmax(v, -1e6), 1e6)); };
  // The margin makes up for truncation and leaves room for the soft edge: centre 10 and reach 3
  // give pixels 5 to 15.
  return {pixel(centre.x - reach.x) - 2, pixel(centre.y - reach.y) - 2, pixel(2 * reach.x) + 5,
          pixel(2 * reach.y) + 5};
}

// The mean of the bitmap's pixels in `cell`, each blended over `ground`.
std::uint32_t MeanOver(const BaseBitmap& bitmap, const Rect& cell, std::uint32_t ground) {
  std::int64_t red = 0, green = 0, blue = 0;  // the largest bitmap overflows 32 bits
  for (int y = cell.y; y < cell.Bottom(); ++y) {
    for (int x = cell.x; x < cell.Right(); ++x) {
      const Rgb8 seen = Unpack(Blend(ground, Pack(bitmap.GetPixel(x, y)), bitmap.GetAlpha(x, y)));
      red += seen.r;
      green += seen.g;
      blue += seen.b;
    }
  }
  // The cell must not be empty; Bitmap passes at least one pixel each way.
  const int count = cell.width * cell.height;
  return Pack({std::uint8_t(red / count), std::uint8_t(green / count), std::uint8_t(blue / count)});
}

}  // namespace

Rgb8 ToRgb8(const Vector& colour) {
  return {ToByte(colour.x), ToByte(colour.y), ToByte(colour.z)};
}

// A `t` of 0 gives `a` and 1 gives `b`; values outside that range are limited to it.
Rgb8 Mix(Rgb8 a, Rgb8 b, double t) {
  return Unpack(Blend(Pack(a), Pack(b), ToByte(t)));
}

Surface::Surface(Size size, Rgb8 colour)
    : size_(Max(size, {})),
      clip_(Bounds()),
      pixels_(std::size_t(size_.width) * size_.height, Pack(colour)) {}

void Surface::Fill(const Rect& rect, Rgb8 colour) {
  const Rect part = Intersection(rect, clip_);
  if (part.IsEmpty()) return;
  std::uint32_t* first = Row(part.y) + part.x;
  // Only the first row is filled pixel by pixel; the others are copied from it.
  std::fill_n(first, part.width, Pack(colour));
  for (int y = part.y + 1; y < part.Bottom(); ++y) std::copy_n(first, part.width, Row(y) + part.x);
}

// `distance` gives the pixels from the shape's edge, negative inside. At -0.5 or less a pixel
// takes the full colour, at 0 about half of it, and from 0.5 on it is unchanged. `bounds` has to
// enclose the shape, as nothing outside it is drawn.
template <class Distance>
void Surface::Shade(const Rect& bounds, Rgb8 colour, const Distance& distance) {
  const Rect part = Intersection(bounds, clip_);
  for (int y = part.y; y < part.Bottom(); ++y) {
    for (int x = part.x; x < part.Right(); ++x) {
      Row(y)[x] = Blend(Row(y)[x], Pack(colour), ToByte(0.5 - distance(x, y)));
    }
  }
}

void Surface::FillRounded(const Rect& rect, double radius, Rgb8 colour) {
  const FinePoint half = {rect.width / 2.0, rect.height / 2.0};
  // A larger radius would make opposite corners overlap.
  radius = std::min({radius, half.x, half.y});
  Shade(rect, colour, [&](int x, int y) {
    // dx and dy measure how far the pixel's centre lies beyond the box that joins the corner
    // centres. With width 10 and radius 3, pixel 0 has dx = 2.5, hence a distance of -0.5 along
    // the straight side. Straight sides are therefore sharp, and only the corners are blended.
    const double dx = std::abs(x + 0.5 - rect.x - half.x) - half.x + radius;
    const double dy = std::abs(y + 0.5 - rect.y - half.y) - half.y + radius;
    return (dx > 0 && dy > 0 ? std::hypot(dx, dy) : std::max(dx, dy)) - radius;
  });
}

void Surface::FillCircle(FinePoint centre, double radius, Rgb8 colour) {
  // Whole coordinates are pixel centres here, without the half pixel that FillRounded adds.
  Shade(Around(centre, {radius, radius}), colour,
        [&](int x, int y) { return std::hypot(x - centre.x, y - centre.y) - radius; });
}

void Surface::OutlineCircle(FinePoint centre, double radius, Rgb8 colour) {
  Shade(Around(centre, {radius, radius}), colour, [&](int x, int y) {
    // Folding the distance around the circle makes a line one pixel wide: full on the circle, gone
    // one pixel to either side.
    return std::abs(std::hypot(x - centre.x, y - centre.y) - radius) - 0.5;
  });
}

void Surface::Line(PixelPoint from, PixelPoint to, Rgb8 colour) {
  const int dx = to.x - from.x;
  const int dy = to.y - from.y;
  if (dx == 0 || dy == 0) {
    // Both end points belong to the line, hence the + 1; equal points give a single pixel.
    Fill({std::min(from.x, to.x), std::min(from.y, to.y), std::abs(dx) + 1, std::abs(dy) + 1},
         colour);
    return;
  }
  // One step per pixel of the longer axis leaves no gaps. Neither difference is 0 here, so there
  // is at least one step.
  const int steps = std::max(std::abs(dx), std::abs(dy));
  for (int i = 0; i <= steps; ++i) {
    const PixelPoint at = {from.x + static_cast<int>(std::lround(double(dx) * i / steps)),
                           from.y + static_cast<int>(std::lround(double(dy) * i / steps))};
    if (clip_.Contains(at)) Row(at.y)[at.x] = Pack(colour);
  }
}

void Surface::Stroke(FinePoint from, FinePoint to, double width, Rgb8 colour) {
  const double dx = to.x - from.x;
  const double dy = to.y - from.y;
  // Avoids dividing by 0 when both ends coincide; the stroke is then a round dot.
  const double squared = std::max(dx * dx + dy * dy, 1e-9);
  const Rect bounds = Around({from.x + dx / 2, from.y + dy / 2},
                             {(std::abs(dx) + width) / 2, (std::abs(dy) + width) / 2});
  Shade(bounds, colour, [&](int x, int y) {
    // The nearest point on the segment, from 0 at `from` to 1 at `to`. The limits give the stroke
    // round ends.
    const double t = std::clamp(((x - from.x) * dx + (y - from.y) * dy) / squared, 0.0, 1.0);
    return std::hypot(x - from.x - t * dx, y - from.y - t * dy) - width / 2;
  });
}

void Surface::Stamp(const TextMask& mask, PixelPoint at, std::uint32_t colour) {
  const Rect part = Intersection({at.x, at.y, mask.width, mask.height}, clip_);
  if (part.IsEmpty()) return;
  for (int y = part.y; y < part.Bottom(); ++y) {
    // Skips the rows and columns that the clip cuts off: a mask at x = -3 with the clip starting
    // at 0 begins with its column 3.
    const std::uint8_t* coverage = &mask.coverage[(y - at.y) * mask.width + part.x - at.x];
    std::uint32_t* pixels = Row(y) + part.x;
    for (int i = 0; i < part.width; ++i) pixels[i] = Blend(pixels[i], colour, coverage[i]);
  }
}

void Surface::Text(const String& text, PixelPoint baseline_start, Font& font, Rgb8 colour) {
  int pen = baseline_start.x;
  ForEachCharacter(text, [&](char32_t character) {
    const Glyph& glyph = font.GlyphOf(character);
    Stamp(glyph.mask, {pen + glyph.left, baseline_start.y - glyph.top}, Pack(colour));
    // The pen moves by the advance, not by the mask's width, so neighbouring glyphs may overlap or
    // leave a gap.
    pen += glyph.advance;
  });
}

void Surface::Bitmap(const BaseBitmap& bitmap, const Rect& source, const Rect& target,
                     Rgb8 ground) {
  const Rect part = Intersection(target, clip_);
  if (part.IsEmpty() || source.IsEmpty()) return;
  const auto source_x = [&](int x) {
    // 64 bits keep the product from overflowing with large bitmaps.
    return source.x + int(std::int64_t(x - target.x) * source.width / target.width);
  };
  const auto source_y = [&](int y) {
    return source.y + int(std::int64_t(y - target.y) * source.height / target.height);
  };
  // With equal sizes and no alpha each cell is one opaque pixel, so averaging and blending can be
  // skipped.
  const bool is_plain_copy = source.GetSize() == target.GetSize() && !bitmap.HasAlpha();
  for (int y = part.y; y < part.Bottom(); ++y) {
    const int top = source_y(y);
    const int height = std::max(1, source_y(y + 1) - top);
    for (int x = part.x; x < part.Right(); ++x) {
      if (is_plain_copy) {
        Row(y)[x] = Pack(bitmap.GetPixel(source.x + x - target.x, top));
      } else {
        const int left = source_x(x);
        // A cell ends where the next one starts, so shrinking 4 pixels to 2 averages pairs.
        // Enlarging 2 to 4 makes some cells 0 wide, and the minimum of 1 repeats a source pixel.
        const int width = std::max(1, source_x(x + 1) - left);
        Row(y)[x] = MeanOver(bitmap, {left, top, width, height}, Pack(ground));
      }
    }
  }
}

void Surface::Copy(const Surface& source, PixelPoint to) {
  // Only this surface's clip counts; the source gives all its pixels, whatever its own clip.
  const Rect part = Intersection(source.Bounds().Moved(to.x, to.y), clip_);
  if (part.IsEmpty()) return;
  for (int y = part.y; y < part.Bottom(); ++y) {
    std::copy_n(source.Row(y - to.y) + part.x - to.x, part.width, Row(y) + part.x);
  }
}

Rgb8 Surface::Pixel(PixelPoint at) const {
  return Bounds().Contains(at) ? Unpack(Row(at.y)[at.x]) : Rgb8();
}

std::unique_ptr<BaseBitmap> Surface::ToBitmap(const Rect& part) const {
  std::unique_ptr<BaseBitmap> bitmap = BaseBitmap::Alloc(part.width, part.height);
  if (bitmap == nullptr) return nullptr;
  for (int y = 0; y < part.height; ++y) {
    // Pixel checks the bounds, so a part that reaches past the surface is filled up with a default
    // Rgb8.
    for (int x = 0; x < part.width; ++x) bitmap->SetPixel(x, y, Pixel({part.x + x, part.y + y}));
  }
  return bitmap;
}

}  // namespace host
