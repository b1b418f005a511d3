// Conversion between linear colour values and 8-bit codes, with or without the sRGB curve.
// Any thread.
#pragma once

#include <array>
#include <cstdint>

#include "host/pictures/bitmap.h"
#include "host/values/vector.h"

namespace host {

// For a colour as the user picks it. Not clamped.
Vector DecodeSrgb(const Vector& encoded);

class ColourCoding {
 public:
  // With `srgb` the codes follow the sRGB curve, otherwise they are proportional to the values.
  static const ColourCoding& Get(bool srgb);

  double Decode(std::uint8_t code) const { return values_[code]; }
  Vector Decode(Rgb8 colour) const {
    return {Decode(colour.r), Decode(colour.g), Decode(colour.b)};
  }
  // The nearest code; NaN becomes 0.
  std::uint8_t Encode(double value) const {
    if (!(value > 0)) return 0;
    if (value >= 1) return 255;
    const std::uint8_t code = first_codes_[static_cast<int>(value * kSteps)];
    return value >= upper_bounds_[code] ? code + 1 : code;
  }
  Rgb8 Encode(const Vector& colour) const {
    return {Encode(colour.x), Encode(colour.y), Encode(colour.z)};
  }

 private:
  // Fine enough that one step spans at most two codes, even where the curve is steepest.
  static constexpr int kSteps = 4096;

  explicit ColourCoding(bool srgb);

  std::array<double, 256> values_;
  std::array<double, 256> upper_bounds_;
  std::array<std::uint8_t, kSteps> first_codes_;
};

}  // namespace host
