// Locale-independent string helpers. Thread-safe.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace kavel {

// The characters that isspace accepts in the C locale.
inline constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";

// Returns `text` with the characters in `blanks` removed from both ends.
std::string_view Trimmed(std::string_view text, std::string_view blanks);

// Both convert ASCII letters only.
std::string LowerCase(std::string_view text);
std::string UppercaseAscii(std::string_view text);

inline bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}

inline constexpr char32_t kLastCodePoint = 0x10FFFF;

// Returns true for a UTF-8 continuation byte.
inline bool ContinuesCharacter(char byte) {
  return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

// Consumes one character of a UTF-8 text that is not empty. Returns nullopt for malformed bytes,
// which are consumed too.
std::optional<char32_t> TakeCodePoint(std::string_view& text);

// Replaces every occurrence, left to right. Replaced text is not searched again.
void ReplaceAllInPlace(std::string& text, std::string_view pattern, std::string_view replacement);
std::string ReplaceAll(std::string text, std::string_view pattern, std::string_view replacement);

}  // namespace kavel
