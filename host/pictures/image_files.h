// Decodes PNG, TIFF and JPEG and encodes PNG and TIFF, in memory. Applies no gamma or colour
// conversion. Any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace host {

// Larger images are rejected before their pixels are allocated.
inline constexpr int kLongestSide = 8192;

// Rows are top to bottom, without padding.
struct RawImage {
  int width = 0;
  int height = 0;
  int channels = 3;  // 3: RGB, 4: RGB and alpha
  std::vector<std::uint8_t> pixels;
};

// Returns nullopt for an unsupported format or corrupt data.
std::optional<RawImage> DecodeImage(std::string_view bytes);

// Both return an empty string on failure.
std::string EncodePng(const RawImage& image);
std::string EncodeTiff(const RawImage& image);  // uncompressed

}  // namespace host
