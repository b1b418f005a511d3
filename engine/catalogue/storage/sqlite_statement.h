// An RAII wrapper for a prepared SQLite statement. Use it only on its connection's thread, and
// destroy it before the connection is closed.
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

  // True if the statement was prepared. Otherwise Step returns no rows.
  explicit operator bool() const { return statement_ != nullptr; }
  // The last SQLite result code. SQLITE_ERROR after preparing means a missing table or column.
  int Code() const { return code_; }

  // Parameters are 1-based. The text is not copied and must stay valid until the last Step.
  void Bind(int parameter, std::string_view text);
  void Bind(int parameter, std::int64_t value);
  void BindReal(int parameter, double value);
  void BindBlob(int parameter, std::string_view bytes);
  void BindNull(int parameter);

  // Advances to the next row. Returns false on error, or at the end with Code() == SQLITE_DONE.
  bool Step();
  // Rewinds the statement so that new parameters can be bound.
  void Reset();

  // Columns of the current row, 0-based. NULL reads as 0 or an empty string.
  bool IsNull(int column) const { return sqlite3_column_type(statement_, column) == SQLITE_NULL; }
  std::int32_t Int(int column) const { return sqlite3_column_int(statement_, column); }
  double Real(int column) const { return sqlite3_column_double(statement_, column); }
  // Stops at the first NUL byte.
  std::string Text(int column) const;
  // Returns all bytes; valid until the next Step.
  std::string_view Blob(int column) const;

  sqlite3_stmt* get() const { return statement_; }

 private:
  sqlite3_stmt* statement_ = nullptr;
  int code_ = SQLITE_OK;
};

}  // namespace kavel
