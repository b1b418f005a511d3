// A material's texture image as stored in the catalogue file.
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
