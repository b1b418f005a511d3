// A picture in the making: triangles with colours and textures, sorted by their depth. It is drawn
// on a grid finer than its pixels, so that edges come out smooth. One thread.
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
  double nearness = 0;  // larger is nearer; changes evenly across the picture
  double weight = 1;    // 1 / depth where colours follow the perspective, else 1
  Vector colour = Vector(1);
  double u = 0;
  double v = 0;
};

struct CanvasPaint {
  CanvasTexture* texture = nullptr;  // times the corners' colours
  double opacity = 1;
  // False: over everything, and nothing is hidden by it later.
  bool depth = true;
};

class Canvas {
 public:
  // Filled from the colour of the top row to that of the bottom row, infinitely far away.
  Canvas(int width, int height, const Vector& top, const Vector& bottom);

  // At the same depth the later one wins. A triangle with a corner that is not finite is left out.
  void FillTriangle(const std::array<CanvasCorner, 3>& corners, const CanvasPaint& paint);
  // Over everything, as far as `coverage` (0 to 255) says, whose rows are kFineness times as fine
  // as the pixels.
  void FillMask(int x, int y, int fine_width, const std::vector<std::uint8_t>& coverage,
                const Vector& colour, double opacity);

  // Null when the bitmap cannot be made.
  std::unique_ptr<BaseBitmap> Picture() const;

  // Samples along each side of a pixel.
  static constexpr int kFineness = 2;

 private:
  struct Sample {
    float nearness;
    std::array<std::uint8_t, 3> colour;
  };
  // `shares` says how much of each corner there is in the sample.
  static void PaintSample(Sample& sample, const std::array<CanvasCorner, 3>& corners,
                          const std::array<double, 3>& shares, const CanvasPaint& paint);
  // Of a colour that is as strong as the opacity.
  static void Blend(Sample& sample, const Vector& colour, double opacity);

  int width_;  // in samples
  int height_;
  std::vector<Sample> samples_;
};

}  // namespace host
