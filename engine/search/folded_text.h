// Text comparison that ignores the case of A to Z and of no other letter. Thread-safe.
#pragma once

#include <span>
#include <string>
#include <string_view>

namespace kavel {

// Both must be in lower case already. An empty word is contained in every text.
inline bool ContainsFolded(std::string_view text, std::string_view word) {
  return text.find(word) != std::string_view::npos;
}
// The words may stand in any order and inside longer ones.
bool MatchesAllWords(std::string_view text, std::span<const std::string> words);

// Returns -1, 0 or 1, comparing unsigned bytes.
int CompareFolded(std::string_view a, std::string_view b);

}  // namespace kavel
