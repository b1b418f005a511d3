/*
 * Builds the SQL text and the value list of single-row writes side by side, so that the n-th
 * placeholder belongs to the n-th value. Columns and NewRow make the text and Values the list; the
 * public builders combine them. Table and column names enter the text as they stand, because SQL
 * cannot bind identifiers. The Optional functions turn unknown values into NULL beforehand.
 */
#include "engine/catalogue/storage/row_statement.h"

#include "engine/base/number_text.h"

namespace kavel {
namespace {

// Joins the column names with `separator`, appending `after` to each.
std::string Columns(const RowValues& row, const char* after, const char* separator) {
  std::string text;
  for (const ColumnValue& field : row) {
    if (!text.empty()) text += separator;
    text.append(field.column).append(after);
  }
  return text;
}

// The second list follows the first, which lets UpdateRow put its SET values before those of
// WHERE.
std::vector<SqlValue> Values(const RowValues& first, const RowValues& second = {}) {
  std::vector<SqlValue> values;
  for (const RowValues* row : {&first, &second}) {
    for (const ColumnValue& field : *row) values.push_back(field.value);
  }
  return values;
}

RowStatement NewRow(const char* verb, const std::string& table, const RowValues& row) {
  std::string places;
  for (std::size_t i = 0; i < row.size(); ++i) places += i == 0 ? "?" : ",?";
  return {verb + (" INTO " + table) + " (" + Columns(row, "", ",") + ") VALUES (" + places + ")",
          Values(row)};
}

}  // namespace

SqlValue OptionalText(const std::string& text) {
  return text.empty() ? SqlValue() : SqlValue(text);
}

SqlValue OptionalId(std::int32_t id) {
  return id <= 0 ? SqlValue() : SqlValue(id);
}

SqlValue OptionalCount(std::int32_t count) {
  return count < 0 ? SqlValue() : SqlValue(count);
}

SqlValue OptionalReal(double value) {
  return value < 0 ? SqlValue() : SqlValue(value);
}

SqlValue IdFromText(std::string_view text) {
  const std::optional<std::int32_t> id = TakeWholeNumber(text);
  return id ? SqlValue(*id) : SqlValue();
}

RowStatement InsertRow(const std::string& table, const RowValues& row) {
  return NewRow("INSERT", table, row);
}

RowStatement ReplaceRow(const std::string& table, const RowValues& row) {
  return NewRow("INSERT OR REPLACE", table, row);
}

// Key a with row b, c gives INSERT INTO t (a,b,c) VALUES (?,?,?) ON CONFLICT(a) DO UPDATE SET
// b=excluded.b,c=excluded.c. As excluded stands for the row that could not be inserted, no value
// is bound twice. The row must not be empty, or SET has nothing to assign.
RowStatement UpsertRow(const std::string& table, const RowValues& keys, const RowValues& row) {
  RowValues all = keys;
  all.insert(all.end(), row.begin(), row.end());
  RowStatement statement = NewRow("INSERT", table, all);
  statement.sql += " ON CONFLICT(" + Columns(keys, "", ",") + ") DO UPDATE SET ";
  for (std::size_t i = 0; i < row.size(); ++i) {
    statement.sql.append(i == 0 ? "" : ",").append(row[i].column);
    statement.sql.append("=excluded.").append(row[i].column);
  }
  return statement;
}

// Row b, c with keys a, d gives SET b=?,c=? WHERE a=? AND d=?. A NULL key matches no row, since =
// is never true for NULL.
RowStatement UpdateRow(const std::string& table, const RowValues& keys, const RowValues& row) {
  return {"UPDATE " + table + " SET " + Columns(row, "=?", ",") + " WHERE " +
              Columns(keys, "=?", " AND "),
          Values(row, keys)};
}

RowStatement DeleteRow(const std::string& table, const RowValues& keys) {
  return {"DELETE FROM " + table + " WHERE " + Columns(keys, "=?", " AND "), Values(keys)};
}

}  // namespace kavel
