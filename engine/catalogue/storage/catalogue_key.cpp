#include "engine/catalogue/storage/catalogue_key.h"

#include <charconv>
#include <string_view>

#include "engine/base/deployment_file.h"
#include "engine/catalogue/json_values.h"

namespace kavel {
namespace {

// Returns an empty string unless the text consists of hex digit pairs.
std::string BytesOfHex(std::string_view text) {
  std::string bytes;
  if (text.size() % 2 != 0) return bytes;
  for (std::size_t i = 0; i < text.size(); i += 2) {
    unsigned char byte = 0;
    const char* end = text.data() + i + 2;
    if (std::from_chars(text.data() + i, end, byte, 16).ptr != end) return {};
    bytes += static_cast<char>(byte);
  }
  return bytes;
}

}  // namespace

std::optional<CipherKey> ConfiguredCatalogueKey() {
  const Json settings = ReadDeploymentFile();
  CipherKey key = {BytesOfHex(JsonToText(FindMember(settings, "catalogue_key"), "")),
                   BytesOfHex(JsonToText(FindMember(settings, "catalogue_iv"), ""))};
  if (key.key.empty() || key.iv.empty()) return std::nullopt;
  return key;
}

}  // namespace kavel
