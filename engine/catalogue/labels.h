// Display-name rules shared by all catalogue lists and sheets.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

// Returns the first non-empty of `label`, `ref` and `word`.
inline std::string LabelOr(const std::string& label, const std::string& ref,
                           std::string_view word = {}) {
  if (!label.empty()) return label;
  return ref.empty() ? std::string(word) : ref;
}

// Returns the row's label, or an empty string if `row` is null.
template <class Row>
std::string LabelOf(const Row* row) {
  return row != nullptr ? row->Label : std::string();
}

}  // namespace kavel
