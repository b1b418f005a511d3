// The ratio of a picture's sides in whole numbers, as 16:10. Safe on any thread.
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

// The ratio that is given, rounded, or else that of the pixels in lowest terms; with
// `prefer_16_10` an 8:5 that comes from the pixels reads 16:10.
ImageRatio ImageRatioPair(std::int32_t pixel_width, std::int32_t pixel_height, bool prefer_16_10,
                          double ratio_width, double ratio_height);
// Empty when the ratio is not known.
std::string ImageRatioText(std::int32_t pixel_width, std::int32_t pixel_height, bool prefer_16_10,
                           double ratio_width, double ratio_height);
// As the specification sheet shows it: 8:5 reads 16:10, and a ratio that is not known reads "-".
std::string FormatImageRatio(std::int32_t pixel_width, std::int32_t pixel_height,
                             double ratio_width, double ratio_height);

}  // namespace kavel
