// A bitmap prepared as a canvas texture. Texels outside the bounding box of the texture coordinates
// in use are not sampled. Not thread-safe.
#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <vector>

#include "host/pictures/bitmap.h"
#include "host/values/vector.h"

namespace host {

// Clamps `value`; NaN also gives a result within the limits.
inline double Within(double value, double lowest, double highest) {
  return std::fmin(std::fmax(value, lowest), highest);
}

class CanvasTexture {
 public:
  CanvasTexture(const BaseBitmap& bitmap, bool use_alpha);
  void UseOnly(double u1, double v1, double u2, double v2);

  // Selects the mipmap level for that number of texels per sample.
  void ChooseSize(double texels_across_sample);

  int GetWidth() const { return copies_[0].width; }
  int GetHeight() const { return copies_[0].height; }

  // Interpolated from the nearest texels, with premultiplied alpha.
  struct Sample {
    Vector colour;
    double alpha = 0;
  };
  Sample At(double u, double v) const;

 private:
  struct Copy {
    int width;
    int height;
    std::vector<std::array<std::uint8_t, 4>> texels;
  };
  struct Range {
    int first;
    int last;
  };
  static Copy Halved(const Copy& copy);
  static Range Texels(double from, double to, int size);

  std::vector<Copy> copies_;  // mipmaps, each half the size of the previous one
  const Copy* chosen_;
  double mixing_;  // width of the blend between two texels, in texels
  double u1_ = 0, v1_ = 0, u2_ = 1, v2_ = 1;
  Range columns_;
  Range rows_;
};

}  // namespace host
