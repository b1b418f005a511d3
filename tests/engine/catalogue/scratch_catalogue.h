// A catalogue file made of SQL statements, for tests that read it.
#pragma once

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <string>

#include "tests/support/scratch_folder.h"

namespace kavel {

class ScratchCatalogue {
 public:
  explicit ScratchCatalogue(const std::string& sql = "") { Run(sql); }

  std::filesystem::path Path() const { return folder_.Path() / "projectors.db"; }
  std::filesystem::path Folder() const { return folder_.Path(); }
  std::string Bytes() const { return ReadWholeFile(Path()); }
  std::filesystem::path Write(const std::string& name, std::string_view bytes) const {
    return folder_.Write(name, bytes);
  }

  void Run(const std::string& sql) const {
    sqlite3* database = nullptr;
    ASSERT_EQ(sqlite3_open(Path().c_str(), &database), SQLITE_OK);
    sqlite3_busy_timeout(database, 5000);
    sqlite3_exec(database, "PRAGMA synchronous = OFF", nullptr, nullptr, nullptr);
    EXPECT_EQ(sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK)
        << sqlite3_errmsg(database) << " in " << sql;
    sqlite3_close(database);
  }

 private:
  ScratchFolder folder_;
};

// A file that has but one brand, named `label`, and a schema version.
inline std::string OneBrand(const std::string& label) {
  return "PRAGMA user_version = 1010; CREATE TABLE Brands (IdBrand INTEGER, Label TEXT);"
         "INSERT INTO Brands VALUES (1, '" +
         label + "');";
}

}  // namespace kavel
