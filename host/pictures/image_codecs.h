// The decoders behind DecodeImage. Each returns nullopt for corrupt data. Any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "host/pictures/image_files.h"

namespace host {

inline bool IsAcceptedSize(std::uint32_t width, std::uint32_t height) {
  return width >= 1 && height >= 1 && width <= kLongestSide && height <= kLongestSide;
}

std::optional<RawImage> DecodePng(std::string_view bytes);
std::optional<RawImage> DecodeJpeg(std::string_view bytes);
std::optional<RawImage> DecodeTiff(std::string_view bytes);

}  // namespace host
