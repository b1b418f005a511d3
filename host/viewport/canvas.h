// A software rasteriser for coloured and textured triangles, with a depth buffer. It supersamples
// to smooth the edges. Not thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "host/pictures/bitmap.h"
#include "host/values/vector.h"

namespace host {

class CanvasTexture;

struct CanvasCorner {
  double x = 0;  // pixels
  double y = 0;
  double nearness = 0;  // larger is nearer; linear in screen space
  double weight = 1;    // 1 / depth for perspective-correct interpolation, else 1
  Vector colour = Vector(1);
  double u = 0;
  double v = 0;
};

struct CanvasPaint {
  CanvasTexture* texture = nullptr;  // multiplied by the corner colours
  double opacity = 1;
  // If false, draws over everything and does not write depth.
  bool depth = true;
  // The colours are linear: they are blended as such and then encoded as sRGB.
  bool linear = false;
};

class Canvas {
 public:
  // Starts with a vertical gradient from `top` to `bottom` at infinite depth.
  Canvas(int width, int height, const Vector& top, const Vector& bottom);

  // In samples.
  int GetColumns() const { return width_; }
  int GetRows() const { return height_; }
  // Different samples may be set on different threads.
  void SetSample(int column, int row, double nearness, Rgb8 colour);

  // At equal depth the later triangle wins. A triangle with a non-finite corner is skipped.
  void FillTriangle(const std::array<CanvasCorner, 3>& corners, const CanvasPaint& paint);
  // Draws over everything through the mask `coverage` (0 to 255), which has kFineness samples per
  // pixel in each direction.
  void FillMask(int x, int y, int fine_width, const std::vector<std::uint8_t>& coverage,
                const Vector& colour, double opacity);

  // Returns null if the bitmap cannot be allocated.
  std::unique_ptr<BaseBitmap> Picture() const;

  // Samples along each side of a pixel.
  static constexpr int kFineness = 2;

 private:
  struct Sample {
    float nearness;
    std::array<std::uint8_t, 3> colour;
  };
  // `shares` are the sample's barycentric coordinates.
  static void PaintSample(Sample& sample, const std::array<CanvasCorner, 3>& corners,
                          const std::array<double, 3>& shares, const CanvasPaint& paint);
  // `colour` is premultiplied by `opacity`.
  static void Blend(Sample& sample, const Vector& colour, double opacity, bool linear = false);

  int width_;  // in samples
  int height_;
  std::vector<Sample> samples_;
};

}  // namespace host
