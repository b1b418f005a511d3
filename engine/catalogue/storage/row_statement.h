// SQL statements that write one row, with every value bound. Plain values; thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace kavel {

struct SqlBlob {
  std::string bytes;
};

// A column value; std::monostate is NULL.
using SqlValue = std::variant<std::monostate, std::int64_t, double, std::string, SqlBlob>;

// Convert a field's "unknown" value to NULL.
SqlValue OptionalText(const std::string& text);  // NULL if empty
SqlValue OptionalId(std::int32_t id);            // NULL if 0 or less
SqlValue OptionalCount(std::int32_t count);      // NULL if negative
SqlValue OptionalReal(double value);             // NULL if negative
// Returns the leading integer of `text`, skipping white space, or NULL if there is none.
SqlValue IdFromText(std::string_view text);

struct ColumnValue {
  std::string_view column;
  SqlValue value;
};
using RowValues = std::vector<ColumnValue>;

struct RowStatement {
  std::string sql;
  std::vector<SqlValue> values;  // in the order of the placeholders
};

RowStatement InsertRow(const std::string& table, const RowValues& row);
// Inserts the row, first deleting any conflicting rows and their dependents.
RowStatement ReplaceRow(const std::string& table, const RowValues& row);
// Inserts the row, or updates the row with these keys in place. The keys must form a unique index.
RowStatement UpsertRow(const std::string& table, const RowValues& keys, const RowValues& row);
RowStatement UpdateRow(const std::string& table, const RowValues& keys, const RowValues& row);
RowStatement DeleteRow(const std::string& table, const RowValues& keys);

}  // namespace kavel
