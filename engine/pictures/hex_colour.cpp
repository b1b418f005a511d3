/*
 * Formats colours as hexadecimal text and parses them back, one byte per channel.
 */
#include "engine/pictures/hex_colour.h"

#include <cstdio>

#include "engine/base/hex.h"
#include "engine/math/unit_range.h"

namespace kavel {

std::string HexColourText(const Rgb& colour) {
  // The size of the literal includes the terminating null.
  char text[sizeof "#RRGGBB"];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", UnitToByte(colour.r), UnitToByte(colour.g),
                UnitToByte(colour.b));
  return text;
}

std::optional<Rgb> ParseHexColour(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return std::nullopt;
  // Only the first six digits are converted, so the characters of an alpha are not checked. An
  // empty result is rejected before `channel` indexes it.
  const std::string bytes = BytesOfHex(text.substr(0, 6));
  if (bytes.empty()) return std::nullopt;
  const auto channel = [&](int i) { return static_cast<unsigned char>(bytes[i]) / 255.0; };
  return Rgb{channel(0), channel(1), channel(2)};
}

}  // namespace kavel
