#include "engine/pictures/font_file.h"

#define STB_TRUETYPE_IMPLEMENTATION
#include <stb/stb_truetype.h>

namespace kavel {
namespace {

// Reads a big-endian integer of `size` bytes at `offset`; 0 if that is out of bounds.
std::uint64_t NumberAt(std::span<const std::uint8_t> bytes, std::uint64_t offset, int size) {
  if (offset + size > bytes.size()) return 0;
  std::uint64_t number = 0;
  for (int i = 0; i < size; ++i) number = number << 8 | bytes[offset + i];
  return number;
}

// Returns true if all tables listed by the font lie within the file, which may be truncated.
bool HoldsItsTables(std::span<const std::uint8_t> bytes, std::uint64_t font) {
  const std::uint64_t tables = NumberAt(bytes, font + 4, 2);
  if (tables == 0 || font + 12 + 16 * tables > bytes.size()) return false;
  for (std::uint64_t record = font + 12; record < font + 12 + 16 * tables; record += 16) {
    if (NumberAt(bytes, record + 8, 4) + NumberAt(bytes, record + 12, 4) > bytes.size()) {
      return false;
    }
  }
  return true;
}

}  // namespace

bool OpenFont(std::span<const std::uint8_t> bytes, stbtt_fontinfo& info) {
  if (bytes.size() < 16) return false;
  const int font = stbtt_GetFontOffsetForIndex(bytes.data(), 0);
  return font >= 0 && HoldsItsTables(bytes, static_cast<std::uint64_t>(font)) &&
         stbtt_InitFont(&info, bytes.data(), font) != 0;
}

}  // namespace kavel
