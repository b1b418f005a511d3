// A bitmap to paint on a canvas with. Texels outside the box of used coordinates are not sampled.
// One thread.
#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <vector>

#include "host/pictures/bitmap.h"
#include "host/values/vector.h"

namespace host {

// Within the limits, also for what is no number.
inline double Within(double value, double lowest, double highest) {
  return std::fmin(std::fmax(value, lowest), highest);
}

class CanvasTexture {
 public:
  CanvasTexture(const BaseBitmap& bitmap, bool use_alpha);
  void UseOnly(double u1, double v1, double u2, double v2);

  // Where many texels fall on one sample, smaller copies of the bitmap stand in for it.
  void ChooseSize(double texels_across_sample);

  int GetWidth() const { return copies_[0].width; }
  int GetHeight() const { return copies_[0].height; }

  // Mixed from the nearest texels. The colour is as strong as the alpha.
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

  std::vector<Copy> copies_;  // each half as large as the one before
  const Copy* chosen_;
  double mixing_;  // how much of the way from one texel to the next shows both
  double u1_ = 0, v1_ = 0, u2_ = 1, v2_ = 1;
  Range columns_;
  Range rows_;
};

}  // namespace host
