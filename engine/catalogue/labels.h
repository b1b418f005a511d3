// What a row is called: short rules that every list and sheet of the catalogue shares.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

// `label`, or `ref` when that is empty, or `word` when both are.
inline std::string LabelOr(const std::string& label, const std::string& ref,
                           std::string_view word = {}) {
  if (!label.empty()) return label;
  return ref.empty() ? std::string(word) : ref;
}

// The label of a row that a finder gave; empty when it found none.
template <class Row>
std::string LabelOf(const Row* row) {
  return row != nullptr ? row->Label : std::string();
}

}  // namespace kavel
