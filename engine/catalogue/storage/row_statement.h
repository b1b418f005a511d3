// SQL statements that write one row, with every value bound. Plain values; safe on any thread.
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

// What a column is given; std::monostate is NULL.
using SqlValue = std::variant<std::monostate, std::int64_t, double, std::string, SqlBlob>;

// Record fields that may stand for "unknown", which a file holds as NULL.
SqlValue OptionalText(const std::string& text);  // empty
SqlValue OptionalId(std::int32_t id);            // 0 or less
SqlValue OptionalCount(std::int32_t count);      // negative
SqlValue OptionalReal(double value);             // negative
// The integer that a text starts with, after white space; NULL when it starts with none.
SqlValue IdFromText(std::string_view text);

struct ColumnValue {
  const char* column;
  SqlValue value;
};
using RowValues = std::vector<ColumnValue>;

struct RowStatement {
  std::string sql;
  std::vector<SqlValue> values;  // in the order of the placeholders
};

RowStatement InsertRow(const std::string& table, const RowValues& row);
// Deletes the rows that the new one is in conflict with, and what hangs on them.
RowStatement ReplaceRow(const std::string& table, const RowValues& row);
// Inserts the row, or changes the one with these keys in place. The keys must be unique ones.
RowStatement UpsertRow(const std::string& table, const RowValues& keys, const RowValues& row);
RowStatement UpdateRow(const std::string& table, const RowValues& keys, const RowValues& row);
RowStatement DeleteRow(const std::string& table, const RowValues& keys);

}  // namespace kavel
