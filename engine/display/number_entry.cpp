/*
 * Filters what goes into a number field as it is typed or pasted, and reads the finished text.
 * Both filters consult the field around the edit, because a number may hold only one separator,
 * and either separator is accepted until ReadNumberEntry turns commas into points for the parser.
 */
#include "engine/display/number_entry.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace kavel {
namespace {

constexpr std::size_t kLongestEntry = 16;

bool IsSeparator(char character) {
  return character == '.' || character == ',';
}

bool HasSeparator(std::string_view text) {
  return std::ranges::any_of(text, IsSeparator);
}

}  // namespace

std::string FilterUnsignedEntry(const InlineTextEdit& field, std::string_view offered) {
  bool separated = HasSeparator(field.BeforeSelection()) || HasSeparator(field.AfterSelection());
  std::string passed;
  for (const char character : offered) {
    // The limit counts the characters that passed, not those offered: skipped letters do not use
    // it up.
    if (passed.size() == kLongestEntry) break;
    if (IsDigit(character) || (IsSeparator(character) && !separated)) passed += character;
    separated |= IsSeparator(character);
  }
  return passed;
}

bool SignedEntryAccepts(const InlineTextEdit& field, char typed) {
  if (IsSeparator(typed)) return !HasSeparator(field.text);
  if (typed != '-') return IsDigit(typed);
  return field.BeforeSelection().empty() && field.text.find('-') == std::string::npos;
}

std::optional<double> ReadNumberEntry(std::string text) {
  // Rejects a lone "-" or "." before parsing, so that it does not count as a number.
  if (std::ranges::none_of(text, IsDigit)) return std::nullopt;
  std::ranges::replace(text, ',', '.');
  const double number = ReadNumberPrefix(text).value;
  return std::isfinite(number) ? std::optional(number) : std::nullopt;
}

}  // namespace kavel
