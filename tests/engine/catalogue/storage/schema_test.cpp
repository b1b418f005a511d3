#include "engine/catalogue/storage/schema.h"

#include <gtest/gtest.h>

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

  EXPECT_FALSE(CreateEmptyCatalogue(path, &error));
  EXPECT_EQ(error, "there is a file already");
  EXPECT_FALSE(CreateEmptyCatalogue(folder.Path() / "nowhere" / "empty.db", &error));
  EXPECT_EQ(error, "unable to open database file");
}

}  // namespace
}  // namespace kavel
