/*
 * Thin calls into SQLite that keep the latest result code beside the statement. The usual order is
 * to prepare, bind, step until false and read columns after each true step, then reset before
 * binding again.
 */
#include "engine/catalogue/storage/sqlite_statement.h"

namespace kavel {

// This relies on statement_ being declared before code_: its null initialiser runs first, and
// preparing then fills it in. In the other order the new pointer would be overwritten with null.
// The length is passed because a view need not end in NUL.
SqliteStatement::SqliteStatement(sqlite3* database, std::string_view sql)
    : code_(sqlite3_prepare_v2(database, sql.data(), static_cast<int>(sql.size()), &statement_,
                               nullptr)) {}

SqliteStatement::~SqliteStatement() {
  sqlite3_finalize(statement_);
}

void SqliteStatement::Bind(int parameter, std::string_view text) {
  // A null pointer would bind NULL.
  code_ = sqlite3_bind_text64(statement_, parameter, text.empty() ? "" : text.data(), text.size(),
                              SQLITE_STATIC, SQLITE_UTF8);
}

void SqliteStatement::Bind(int parameter, std::int64_t value) {
  code_ = sqlite3_bind_int64(statement_, parameter, value);
}

void SqliteStatement::BindReal(int parameter, double value) {
  code_ = sqlite3_bind_double(statement_, parameter, value);
}

// An empty view is stored as a blob of no bytes, which a NOT NULL column accepts. The bytes are
// not copied either and must outlive the last Step.
void SqliteStatement::BindBlob(int parameter, std::string_view bytes) {
  code_ = sqlite3_bind_blob64(statement_, parameter, bytes.empty() ? "" : bytes.data(),
                              bytes.size(), SQLITE_STATIC);
}

void SqliteStatement::BindNull(int parameter) {
  code_ = sqlite3_bind_null(statement_, parameter);
}

bool SqliteStatement::Step() {
  // Leaves code_ as it is, so that Code() still tells why preparing failed.
  if (statement_ == nullptr) return false;
  code_ = sqlite3_step(statement_);
  return code_ == SQLITE_ROW;
}

// Bound values survive a reset; a parameter that is not bound again keeps its old value.
void SqliteStatement::Reset() {
  sqlite3_reset(statement_);
}

std::string SqliteStatement::Text(int column) const {
  const unsigned char* text = sqlite3_column_text(statement_, column);
  return text == nullptr ? std::string() : reinterpret_cast<const char*>(text);
}

std::string_view SqliteStatement::Blob(int column) const {
  const void* bytes = sqlite3_column_blob(statement_, column);
  // SQLite also returns null for a blob of no bytes, so only IsNull tells it from NULL.
  if (bytes == nullptr) return {};
  return {static_cast<const char*>(bytes),
          static_cast<std::size_t>(sqlite3_column_bytes(statement_, column))};
}

}  // namespace kavel
