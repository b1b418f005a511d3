/*
 * Creates an empty catalogue in a scratch folder and reads it back with plain SQLite, apart from
 * the code being tested. It then checks that creation fails with a clear error where it cannot
 * succeed.
 */
#include "engine/catalogue/schema.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <set>

#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

TEST(Schema, AnEmptyCatalogueHasItsFixedRowsAndVersion) {
  const ScratchFolder folder;
  const auto path = folder.Path() / "empty.db";
  std::string error;
  ASSERT_TRUE(CreateEmptyCatalogue(path, &error)) << error;

  sqlite3* database = nullptr;
  ASSERT_EQ(sqlite3_open(path.c_str(), &database), SQLITE_OK);
  const auto read = [database](const char* sql) {
    // A multiset ignores the order of rows but still notices a row inserted twice.
    std::multiset<std::string> rows;
    sqlite3_stmt* statement = nullptr;
    EXPECT_EQ(sqlite3_prepare_v2(database, sql, -1, &statement, nullptr), SQLITE_OK) << sql;
    while (sqlite3_step(statement) == SQLITE_ROW) {
      rows.insert(reinterpret_cast<const char*>(sqlite3_column_text(statement, 0)));
    }
    sqlite3_finalize(statement);
    return rows;
  };
  using Rows = std::multiset<std::string>;
  EXPECT_EQ(read("PRAGMA user_version"), Rows{"1010"});
  EXPECT_EQ(read("SELECT Label FROM ChassisColor"), (Rows{"Black", "White"}));
  EXPECT_EQ(read("SELECT Label FROM LensMounting"), (Rows{"Interchangeable", "Built-In"}));
  // Joining id and label checks that each label has its fixed id.
  EXPECT_EQ(read("SELECT IdFrameType || Label FROM FrameType"),
            (Rows{"1Full frame", "2Half frame"}));
  sqlite3_close(database);

  // An existing catalogue is refused and not replaced.
  EXPECT_FALSE(CreateEmptyCatalogue(path, &error));
  EXPECT_EQ(error, "there is a file already");
  // A missing parent folder is not created.
  EXPECT_FALSE(CreateEmptyCatalogue(folder.Path() / "nowhere" / "empty.db", &error));
  EXPECT_EQ(error, "unable to open database file");
}

}  // namespace
}  // namespace kavel
