/*
 * Converts between bytes and hexadecimal text, with the high half of each byte first.
 */
#include "engine/base/hex.h"

#include <charconv>

namespace kavel {

std::string HexOfBytes(std::string_view bytes) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string text;
  for (const unsigned char byte : bytes) {
    text += kDigits[byte >> 4];
    text += kDigits[byte & 15];
  }
  return text;
}

std::string BytesOfHex(std::string_view text) {
  std::string bytes;
  if (text.size() % 2 != 0) return bytes;
  for (std::size_t i = 0; i < text.size(); i += 2) {
    unsigned char byte = 0;
    const char* end = text.data() + i + 2;
    // Parsing stops at the first character that is no digit: "4g" ends one short of `end`, and the
    // bytes so far are dropped too.
    if (std::from_chars(text.data() + i, end, byte, 16).ptr != end) return {};
    bytes += static_cast<char>(byte);
  }
  return bytes;
}

}  // namespace kavel
