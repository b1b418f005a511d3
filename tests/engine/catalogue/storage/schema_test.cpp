/*
 * Checks the catalogue that is created from nothing: its version number, its fixed rows, its
 * refusals, and that its columns match the ones listed for the row types. That last comparison
 * fails when a column is added to the schema but not to the row listing, or the other way round.
 */
#include "engine/catalogue/storage/schema.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/catalogue/storage/row_values.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

TEST(Schema, AnEmptyCatalogueHasItsFixedRowsAndVersion) {
  const ScratchFolder folder;
  const auto path = folder.Path() / "empty.db";
  std::string error;
  ASSERT_TRUE(CreateEmptyCatalogue(path, &error)) << error;
  EXPECT_EQ(SqlRows(path, "PRAGMA user_version"), "1010");
  EXPECT_EQ(SqlRows(path, "SELECT * FROM ChassisColor"), "1|Black;2|White");
  EXPECT_EQ(SqlRows(path, "SELECT * FROM LensMounting"), "1|Interchangeable;2|Built-In");
  EXPECT_EQ(SqlRows(path, "SELECT * FROM FrameType"), "1|Full frame;2|Half frame");

  // The second call finds the file of the first one and must refuse it, not overwrite it.
  EXPECT_FALSE(CreateEmptyCatalogue(path, &error));
  EXPECT_EQ(error, "there is a file already");
  EXPECT_FALSE(CreateEmptyCatalogue(folder.Path() / "nowhere" / "empty.db", &error));
  EXPECT_EQ(error, "unable to open database file");
}

// As the query in the test below returns them.
template <class Row>
std::string ListedColumns() {
  // The set sorts names byte by byte, as ORDER BY does by default in SQLite, so both lists come
  // out in the same order.
  std::set<std::string_view> names;
  for (const auto& column : ColumnsOf<Row>().FieldsBy(&TableColumn<Row>::name)) {
    names.insert(column.name);
  }
  std::string list;
  for (const std::string_view name : names) list.append(name).append(";");
  // Removes the last separator, since the query result has none after its final row. The list must
  // not be empty.
  list.pop_back();
  return list;
}

TEST(Schema, EveryColumnIsListedWithItsRow) {
  const ScratchFolder folder;
  const auto path = folder.Path() / "empty.db";
  ASSERT_TRUE(CreateEmptyCatalogue(path));
  for (const auto& [table, listed] : {std::pair{"Projectors", ListedColumns<ProjectorRow>()},
                                      {"Lenses", ListedColumns<LensRow>()},
                                      {"Relations", ListedColumns<RelationRow>()},
                                      {"Accessories", ListedColumns<AccessoryRow>()}}) {
    EXPECT_EQ(SqlRows(path, "SELECT name FROM pragma_table_info('" + std::string(table) +
                                "') ORDER BY name"),
              listed)
        << "row_values.cpp and schema.cpp differ";
  }
}

}  // namespace
}  // namespace kavel
