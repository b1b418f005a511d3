// Catalogue files for tests: made of SQL statements and looked into past the code under test.
#pragma once

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <string>
#include <string_view>

#include "tests/support/scratch_folder.h"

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

// A folder with a catalogue file in it. Without statements the file is not made yet.
class ScratchCatalogue {
 public:
  explicit ScratchCatalogue(const std::string& sql = "") {
    if (!sql.empty()) Run(sql);
  }

  std::filesystem::path Path() const { return folder_.Path() / "projectors.db"; }
  std::filesystem::path Folder() const { return folder_.Path(); }
  std::string Bytes() const { return ReadWholeFile(Path()); }
  std::string Rows(const std::string& query) const { return SqlRows(Path(), query); }
  // Another file beside it.
  std::filesystem::path Write(const std::string& name, std::string_view bytes) const {
    return folder_.Write(name, bytes);
  }

  // All statements in one transaction.
  void Run(const std::string& sql) const {
    sqlite3* database = nullptr;
    EXPECT_EQ(sqlite3_open(Path().c_str(), &database), SQLITE_OK);
    sqlite3_busy_timeout(database, 5000);
    const std::string script = "BEGIN;" + sql + ";COMMIT;";
    EXPECT_EQ(sqlite3_exec(database, script.c_str(), nullptr, nullptr, nullptr), SQLITE_OK)
        << sqlite3_errmsg(database) << " in " << sql;
    sqlite3_close(database);
  }

 private:
  ScratchFolder folder_;
};

// The statements of a file that has but one brand, named `label`.
inline std::string OneBrand(const std::string& label) {
  return "PRAGMA user_version = 1010; CREATE TABLE Brands (IdBrand INTEGER, Label TEXT);"
         "INSERT INTO Brands VALUES (1, '" +
         label + "');";
}

// A file that holds nothing but 3D models and textures.
class ModelFile : public ScratchCatalogue {
 public:
  ModelFile()
      : ScratchCatalogue(
            "CREATE TABLE Model3D (Model3DName TEXT, FileFormat TEXT, ModelFile TEXT);"
            "CREATE TABLE Texture (IdTexture INTEGER, FileName TEXT, MimeType TEXT, "
            "FileData BLOB);") {}

  // No text may hold an apostrophe.
  void AddModel(const std::string& name, const std::string& document,
                const std::string& format = "json") const {
    Run("INSERT INTO Model3D VALUES ('" + name + "', '" + format + "', '" + document + "')");
  }
};

}  // namespace kavel
