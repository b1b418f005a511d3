// Image files in memory: PNG, TIFF and JPEG into plain pixels, and pixels into PNG and TIFF.
// Values are neither corrected nor converted. Any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

// Larger pictures are refused before their pixels are made.
inline constexpr int kLongestSide = 8192;

// Rows from the top, without gaps.
struct RawImage {
  int width = 0;
  int height = 0;
  int channels = 3;  // 3: RGB, 4: RGB and alpha
  std::vector<std::uint8_t> pixels;
};

// Nothing when the bytes are no picture of these formats, or a broken one.
std::optional<RawImage> DecodeImage(std::string_view bytes);

// Empty when it cannot be made.
std::string EncodePng(const RawImage& image);
std::string EncodeTiff(const RawImage& image);  // uncompressed

}  // namespace host
