/*
 * Works on bytes, so characters outside ASCII pass through the case functions unchanged. Trimmed
 * returns a view into the caller's text, and TakeCodePoint shortens the caller's view, so that
 * repeated calls walk through it.
 */
#include "engine/base/text.h"

#include <bit>

namespace kavel {

std::string_view Trimmed(std::string_view text, std::string_view blanks) {
  const std::size_t first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& c : lower) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  }
  return lower;
}

std::string UppercaseAscii(std::string_view text) {
  std::string upper(text);
  for (char& c : upper) {
    if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
  }
  return upper;
}

std::optional<char32_t> TakeCodePoint(std::string_view& text) {
  constexpr char32_t kLowestOfLength[] = {0, 0, 0x80, 0x800, 0x10000};
  const auto lead = static_cast<unsigned char>(text.front());
  text.remove_prefix(1);
  if (lead < 0x80) return lead;
  // The leading one bits give the length: 0xE2 is 11100010, so 3 bytes. A stray continuation byte
  // has one and is refused.
  const int length = std::countl_one(lead);
  if (length < 2 || length > 4) return std::nullopt;
  char32_t code = lead & (0x7F >> length);
  for (int i = 1; i < length; ++i) {
    // The byte that does not fit stays in the text, so the next call can start with it.
    if (text.empty() || !ContinuesCharacter(text.front())) return std::nullopt;
    code = code << 6 | (text.front() & 0x3F);
    text.remove_prefix(1);
  }
  const bool is_surrogate = code >= 0xD800 && code <= 0xDFFF;
  // The minimum refuses overlong forms: 0xC0 0x80 decodes to 0, below 0x80.
  if (code < kLowestOfLength[length] || code > kLastCodePoint || is_surrogate) return std::nullopt;
  return code;
}

void ReplaceAllInPlace(std::string& text, std::string_view pattern, std::string_view replacement) {
  // An empty pattern would match without advancing `from`, and the loop would never end.
  if (pattern.empty()) return;
  std::string replaced;
  std::size_t from = 0;
  for (std::size_t found; (found = text.find(pattern, from)) != std::string::npos;) {
    replaced.append(text, from, found - from).append(replacement);
    from = found + pattern.size();
  }
  if (from == 0) return;
  text = replaced.append(text, from);
}

std::string ReplaceAll(std::string text, std::string_view pattern, std::string_view replacement) {
  ReplaceAllInPlace(text, pattern, replacement);
  return text;
}

}  // namespace kavel
