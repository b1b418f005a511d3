/*
 * Orders texts byte by byte, independent of the locale, and tests a text for a list of words.
 */
#include "engine/search/folded_text.h"

#include <algorithm>

namespace kavel {
namespace {

int Folded(unsigned char byte) {
  return byte >= 'A' && byte <= 'Z' ? byte + ('a' - 'A') : byte;
}

}  // namespace

bool MatchesAllWords(std::string_view text, std::span<const std::string> words) {
  return std::ranges::all_of(words,
                             [text](const auto& word) { return ContainsFolded(text, word); });
}

int CompareFolded(std::string_view a, std::string_view b) {
  const auto [in_a, in_b] =
      std::ranges::mismatch(a, b, [](char x, char y) { return x == y || Folded(x) == Folded(y); });
  // A text that is the beginning of the other sorts before it. Testing both ends first keeps the
  // iterators from being read past the end.
  if (in_a == a.end()) return in_b == b.end() ? 0 : -1;
  return in_b == b.end() || Folded(*in_a) > Folded(*in_b) ? 1 : -1;
}

}  // namespace kavel
