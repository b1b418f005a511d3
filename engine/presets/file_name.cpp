/*
 * Cleans a copy of the text byte by byte, then trims its ends.
 */
#include "engine/presets/file_name.h"

namespace kavel {

std::string SanitizeFileName(std::string_view text) {
  std::string name(text);
  for (char& c : name) {
    const bool refused = std::string_view("<>:\"/\\|?*").find(c) != std::string_view::npos;
    // The cast keeps UTF-8 bytes, which may be negative as char, from counting as control
    // characters.
    if (refused || static_cast<unsigned char>(c) < 0x20) c = '_';
  }
  // If only dots and spaces are left, npos + 1 wraps to 0 and everything is erased.
  name.erase(name.find_last_not_of(". ") + 1);
  name.erase(0, name.find_first_not_of(' '));
  return name;
}

}  // namespace kavel
