// The columns of the catalogue's main tables, and the values that are written to them. Plain
// values; thread-safe.
#pragma once

#include "engine/catalogue/records.h"
#include "engine/catalogue/storage/row_fields.h"
#include "engine/catalogue/storage/row_statement.h"

namespace kavel {

template <class Row>
struct TableColumns {
  RowFields<Row> keys;
  RowFields<Row> required;
  RowFields<Row> optional;  // NULL stands for an unknown value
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
