// Catalogue files for tests, created and inspected with plain SQL, bypassing the code under test.
#pragma once

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <string>
#include <string_view>

#include "tests/support/scratch_folder.h"

namespace kavel {

// Returns a query's rows as text: columns joined by "|", rows by ";", NULL written as "NULL".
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

// A temporary folder with a catalogue file. Without statements, the file is not created.
class ScratchCatalogue {
 public:
  explicit ScratchCatalogue(const std::string& sql = "") {
    if (!sql.empty()) Run(sql);
  }

  std::filesystem::path Path() const { return folder_.Path() / "projectors.db"; }
  std::filesystem::path Folder() const { return folder_.Path(); }
  std::string Bytes() const { return ReadWholeFile(Path()); }
  std::string Rows(const std::string& query) const { return SqlRows(Path(), query); }
  // Writes another file into the same folder.
  std::filesystem::path Write(const std::string& name, std::string_view bytes) const {
    return folder_.Write(name, bytes);
  }

  // Runs all statements in one transaction.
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

// Returns the SQL for a catalogue with a single brand named `label`.
inline std::string OneBrand(const std::string& label) {
  return "PRAGMA user_version = 1010; CREATE TABLE Brands (IdBrand INTEGER, Label TEXT);"
         "INSERT INTO Brands VALUES (1, '" +
         label + "');";
}

// A catalogue that contains only 3D models and textures.
class ModelFile : public ScratchCatalogue {
 public:
  ModelFile()
      : ScratchCatalogue(
            "CREATE TABLE Model3D (Model3DName TEXT, FileFormat TEXT, ModelFile TEXT);"
            "CREATE TABLE Texture (IdTexture INTEGER, FileName TEXT, MimeType TEXT, "
            "FileData BLOB);") {}

  // The strings must not contain apostrophes.
  void AddModel(const std::string& name, const std::string& document,
                const std::string& format = "json") const {
    Run("INSERT INTO Model3D VALUES ('" + name + "', '" + format + "', '" + document + "')");
  }
};

}  // namespace kavel
