// A 2D drawing surface. Shapes replace the pixels under them, alpha included; they do not blend.
// Positions are pixels from the top left corner, and boxes include both of their corners.
#pragma once

#include <memory>
#include <span>

#include "host/pictures/bitmap.h"

namespace host {

struct Rgba8 {
  std::uint8_t r = 0;
  std::uint8_t g = 0;
  std::uint8_t b = 0;
  std::uint8_t a = 255;

  friend bool operator==(const Rgba8&, const Rgba8&) = default;
};

struct PixelPoint {
  int x = 0;
  int y = 0;

  friend bool operator==(const PixelPoint&, const PixelPoint&) = default;
};

struct PixelBox {
  int x1 = 0;
  int y1 = 0;
  int x2 = 0;
  int y2 = 0;
};

class GeClipMap {
 public:
  // Creates an opaque black surface. Returns null if allocation fails.
  static std::unique_ptr<GeClipMap> Alloc(int width, int height);

  void FillRect(const PixelBox& box, Rgba8 colour);
  void FillEllipse(const PixelBox& box, Rgba8 colour);
  void FillPolygon(std::span<const PixelPoint> points, Rgba8 colour);

  Rgba8 GetPixelRGBA(int x, int y) const;
  void SetPixelRGBA(int x, int y, Rgba8 colour);

  // The drawn image; valid as long as the clip map lives.
  const BaseBitmap& GetBitmap() const { return *bitmap_; }

 private:
  GeClipMap() = default;
  void FillSpan(int y, int first, int last, Rgba8 colour);

  std::unique_ptr<BaseBitmap> bitmap_;
  LiveCount live_{"GeClipMap"};
};

}  // namespace host
