// A prepared SQLite statement that is finalised with its owner. It belongs to the thread that uses
// its connection, and must go before the connection is closed.
#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <string>
#include <string_view>

namespace kavel {

class SqliteStatement {
 public:
  SqliteStatement(sqlite3* database, std::string_view sql);
  ~SqliteStatement();
  SqliteStatement(const SqliteStatement&) = delete;
  SqliteStatement& operator=(const SqliteStatement&) = delete;

  // Whether the text could be prepared; without that, Step finds no row.
  explicit operator bool() const { return statement_ != nullptr; }
  // SQLite's answer to the last call. SQLITE_ERROR after preparing: a table or column is missing.
  int Code() const { return code_; }

  // Parameters count from 1. The text must stay as it is until the last Step.
  void Bind(int parameter, std::string_view text);
  void Bind(int parameter, std::int64_t value);
  void BindReal(int parameter, double value);
  void BindBlob(int parameter, std::string_view bytes);
  void BindNull(int parameter);

  // Goes to the next row. False at the end, with Code SQLITE_DONE, and after an error.
  bool Step();
  // Back before the first row, for other parameters.
  void Reset();

  // Columns of the current row, from 0. NULL reads as 0 and as an empty text.
  bool IsNull(int column) const { return sqlite3_column_type(statement_, column) == SQLITE_NULL; }
  std::int32_t Int(int column) const { return sqlite3_column_int(statement_, column); }
  double Real(int column) const { return sqlite3_column_double(statement_, column); }
  // Up to the first NUL byte.
  std::string Text(int column) const;
  // All bytes; they stay until the next Step.
  std::string_view Blob(int column) const;

  sqlite3_stmt* get() const { return statement_; }

 private:
  sqlite3_stmt* statement_ = nullptr;
  int code_ = SQLITE_OK;
};

}  // namespace kavel
