// A picture's aspect ratio as two integers, such as 16:10. Thread-safe.
#pragma once

#include <cstdint>
#include <string>

namespace kavel {

// Both 0 when the ratio is not known.
struct ImageRatio {
  std::int32_t width = 0;
  std::int32_t height = 0;

  friend bool operator==(const ImageRatio&, const ImageRatio&) = default;
};

// Returns the given ratio, rounded, or else the pixel ratio in lowest terms. With `prefer_16_10`, a
// pixel ratio of 8:5 becomes 16:10.
ImageRatio ImageRatioPair(std::int32_t pixel_width, std::int32_t pixel_height, bool prefer_16_10,
                          double ratio_width, double ratio_height);
// Empty when the ratio is not known.
std::string ImageRatioText(std::int32_t pixel_width, std::int32_t pixel_height, bool prefer_16_10,
                           double ratio_width, double ratio_height);
// Formats for the specification sheet: 8:5 becomes 16:10, and an unknown ratio becomes "-".
std::string FormatImageRatio(std::int32_t pixel_width, std::int32_t pixel_height,
                             double ratio_width, double ratio_height);

}  // namespace kavel
