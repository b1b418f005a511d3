// Small operations on texts, the same in every locale. Safe on any thread.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

// What the C library takes for white space.
inline constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

// `text` without the characters of `blanks` at either end.
std::string_view Trimmed(std::string_view text, std::string_view blanks);

// Only A to Z change.
std::string LowerCase(std::string_view text);

// Whether this byte of a UTF-8 text belongs to a character that began before it.
inline bool ContinuesCharacter(char byte) {
  return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

// Replaces every occurrence from the start on; replacements are not searched again.
void ReplaceAllInPlace(std::string& text, std::string_view pattern, std::string_view replacement);
std::string ReplaceAll(std::string text, std::string_view pattern, std::string_view replacement);

}  // namespace kavel
