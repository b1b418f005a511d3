// What a catalogue file holds, read past the code under test.
#pragma once

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <string>

namespace kavel {

// The rows of a query as text: columns joined by "|", rows by ";", NULL written as "NULL".
inline std::string SqlRows(const std::filesystem::path& path, const std::string& query) {
  sqlite3* database = nullptr;
  sqlite3_stmt* statement = nullptr;
  std::string text;
  if (sqlite3_open_v2(path.c_str(), &database, SQLITE_OPEN_READONLY, nullptr) == SQLITE_OK &&
      sqlite3_busy_timeout(database, 5000) == SQLITE_OK &&
      sqlite3_prepare_v2(database, query.c_str(), -1, &statement, nullptr) == SQLITE_OK) {
    while (sqlite3_step(statement) == SQLITE_ROW) {
      if (!text.empty()) text += ";";
      for (int i = 0; i < sqlite3_column_count(statement); ++i) {
        const auto* value = reinterpret_cast<const char*>(sqlite3_column_text(statement, i));
        text.append(i == 0 ? "" : "|").append(value != nullptr ? value : "NULL");
      }
    }
  }
  if (sqlite3_finalize(statement) != SQLITE_OK || sqlite3_errcode(database) != SQLITE_OK) {
    text = sqlite3_errmsg(database);
  }
  sqlite3_close(database);
  return text;
}

// Makes a file of the given statements.
inline void RunSql(const std::filesystem::path& path, const std::string& script) {
  sqlite3* database = nullptr;
  ASSERT_EQ(sqlite3_open(path.c_str(), &database), SQLITE_OK);
  ASSERT_EQ(
      sqlite3_exec(database, ("BEGIN;" + script + ";COMMIT").c_str(), nullptr, nullptr, nullptr),
      SQLITE_OK)
      << sqlite3_errmsg(database);
  sqlite3_close(database);
}

}  // namespace kavel
