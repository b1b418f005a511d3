// Catalogue rows as JSON objects, as catalogue documents and update deltas hold them. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <variant>

#include "engine/catalogue/json_values.h"
#include "engine/catalogue/storage/row_values.h"

namespace kavel {

// Every column of a main table.
template <class Row>
RowFields<Row> JsonFieldsOf() {
  return ColumnsOf<Row>().FieldsBy(&TableColumn<Row>::json_name);
}

// A missing or null value leaves the field at its default.
void ReadJsonField(const Json* value, std::int32_t& field);
void ReadJsonField(const Json* value, double& field);
void ReadJsonField(const Json* value, bool& field);
void ReadJsonField(const Json* value, std::string& field);

template <class Row>
Row ReadJsonRow(const Json& object, const RowFields<Row>& fields) {
  Row row;
  for (const RowField<Row>& field : fields) {
    const Json* const value = FindMember(object, field.name);
    std::visit([&](auto member) { ReadJsonField(value, row.*member); }, field.field);
  }
  return row;
}

}  // namespace kavel
