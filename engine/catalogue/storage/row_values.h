// The columns of the catalogue's main tables, and the values that are written to them. Plain
// values; thread-safe.
#pragma once

#include "engine/catalogue/records.h"
#include "engine/catalogue/storage/row_fields.h"
#include "engine/catalogue/storage/row_statement.h"

namespace kavel {

template <class Row>
struct TableColumn {
  std::string_view name;
  std::string_view json_name;  // in catalogue documents and update deltas
  decltype(RowField<Row>::field) field;
};

template <class Row>
struct TableColumns {
  std::vector<TableColumn<Row>> keys;
  // NULL stands for an unknown value. In a row, that is:
  std::vector<TableColumn<Row>> plain;         // NaN
  std::vector<TableColumn<Row>> optional;      // an id of 0 or an empty text
  std::vector<TableColumn<Row>> not_negative;  // any negative number

  // All columns, by one of their names.
  RowFields<Row> FieldsBy(std::string_view TableColumn<Row>::* name) const {
    RowFields<Row> fields;
    for (const auto* columns : {&keys, &plain, &optional, &not_negative}) {
      for (const auto& column : *columns) fields.push_back({column.*name, column.field});
    }
    return fields;
  }
};

template <class Row>
const TableColumns<Row>& ColumnsOf();
template <>
const TableColumns<ProjectorRow>& ColumnsOf();
template <>
const TableColumns<LensRow>& ColumnsOf();
template <>
const TableColumns<RelationRow>& ColumnsOf();
template <>
const TableColumns<AccessoryRow>& ColumnsOf();

// For the same rows. Without the keys.
template <class Row>
RowValues ValuesOf(const Row& row);

}  // namespace kavel
