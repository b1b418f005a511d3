/*
 * Finds a ratio of two integers and formats it. Both text functions rest on ImageRatioPair, which
 * uses the pixel size only if the given ratio lacks a positive side after rounding.
 */
#include "engine/display/image_ratio.h"

#include <numeric>

#include "engine/math/counts.h"

namespace kavel {

ImageRatio ImageRatioPair(std::int32_t pixel_width, std::int32_t pixel_height, bool prefer_16_10,
                          double ratio_width, double ratio_height) {
  ImageRatio ratio = {NearestCount(ratio_width), NearestCount(ratio_height)};
  const bool known = ratio.width > 0 && ratio.height > 0;
  if (!known && pixel_width > 0 && pixel_height > 0) {
    // 1920 x 1200 has the divisor 240 and gives 8:5, which may then become 16:10. A given ratio of
    // 8:5 is left alone.
    const std::int32_t divisor = std::gcd(pixel_width, pixel_height);
    ratio = {pixel_width / divisor, pixel_height / divisor};
    if (prefer_16_10 && ratio == ImageRatio{8, 5}) ratio = {16, 10};
  }
  // A half-known pair becomes 0:0, so callers can test the width alone.
  return ratio.width > 0 && ratio.height > 0 ? ratio : ImageRatio{};
}

std::string ImageRatioText(std::int32_t pixel_width, std::int32_t pixel_height, bool prefer_16_10,
                           double ratio_width, double ratio_height) {
  const ImageRatio ratio =
      ImageRatioPair(pixel_width, pixel_height, prefer_16_10, ratio_width, ratio_height);
  if (ratio.width == 0) return {};
  return std::to_string(ratio.width) + ":" + std::to_string(ratio.height);
}

std::string FormatImageRatio(std::int32_t pixel_width, std::int32_t pixel_height,
                             double ratio_width, double ratio_height) {
  const std::string text =
      ImageRatioText(pixel_width, pixel_height, true, ratio_width, ratio_height);
  return text.empty() ? "-" : text;
}

}  // namespace kavel
