// An image of a material as the catalogue file holds it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace kavel {

struct TextureBlob {
  std::string FileName;
  std::string MimeType;
  std::vector<std::uint8_t> FileData;
};

}  // namespace kavel
