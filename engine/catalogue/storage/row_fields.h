// Maps the fields of a row struct to their names in a file.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace kavel {

template <class Row>
struct RowField {
  std::string_view name;
  std::variant<std::int32_t Row::*, double Row::*, bool Row::*, std::string Row::*> field;
};

template <class Row>
using RowFields = std::vector<RowField<Row>>;

}  // namespace kavel
