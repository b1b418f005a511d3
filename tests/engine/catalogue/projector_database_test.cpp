/*
 * Fills a ProjectorDatabase from memory and checks its lookups by key and its order of lenses.
 * Each test builds a CatalogueTables, moves it in with TakeTables and then asks for rows; before
 * that step, lookups find nothing.
 */
#include "engine/catalogue/projector_database.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

RelationRow Relation(std::int32_t projector, std::int32_t lens, std::int32_t rank = 0,
                     bool is_default = false) {
  RelationRow relation;
  relation.IdProjector = projector;
  relation.IdLens = lens;
  relation.PriorityLensesRange = rank;
  relation.IsDefault = is_default;
  return relation;
}

TEST(ProjectorDatabase, FindsRowsByTheirKeys) {
  ProjectorDatabase database("");
  EXPECT_EQ(database.FindBrand(0), nullptr);
  CatalogueTables tables;
  // Of the two rows with id 1, the lookup gives the last, while Brands() still lists all three.
  tables.Brands = {{1, "first"}, {2, "other"}, {1, "second"}};
  tables.Relations = {Relation(1, -1), Relation(0, -1), Relation(1, 2)};
  tables.RelationAccessoryConflict = {{1, 2, 7, 2}, {1, 2, 8, 0}, {1, 2, 7, 1}};
  tables.Model3DMaterial = {{"body", 0, "a", 1, 0}, {"lens", 0, "b", 2, 0}, {"body", 1, "c", 3, 0}};
  database.TakeTables(std::move(tables));

  EXPECT_EQ(database.FindBrand(1)->Label, "second");
  EXPECT_EQ(database.Brands().size(), 3u);
  EXPECT_EQ(database.FindBrand(3), nullptr);
  // Comparing addresses shows that the lookup points into the stored rows and makes no copy.
  EXPECT_EQ(database.FindRelation(1, -1), &database.Relations()[0]);
  EXPECT_EQ(database.FindRelation(0, -1), &database.Relations()[1]);
  EXPECT_EQ(database.FindRelation(2, -1), nullptr);
  EXPECT_EQ(database.ConflictTypeOf(1, 2, 7), 2);
  // A stored 0 and a missing row, as in the next line, give the same answer.
  EXPECT_EQ(database.ConflictTypeOf(1, 2, 8), 0);
  EXPECT_EQ(database.ConflictTypeOf(1, 3, 7), 0);
  const auto materials = database.Model3DMaterialsOf("body");
  ASSERT_EQ(materials.size(), 2u);
  EXPECT_EQ(materials[1]->SlotName, "c");
  EXPECT_TRUE(database.Model3DMaterialsOf("").empty());
  EXPECT_EQ(database.AccessoryFrameOf(7), nullptr);
}

TEST(ProjectorDatabase, OrdersLensesByRankAndSkipsMissingOnes) {
  ProjectorDatabase database("");
  CatalogueTables tables;
  for (const std::int32_t id : {5, 6, 7, 8}) tables.Lenses.emplace_back().IdLens = id;
  tables.Relations = {Relation(1, 5, 2), Relation(1, 6, 0),       Relation(1, 7, 1, true),
                      Relation(1, 8, 0), Relation(1, 9, 0, true), Relation(2, 5)};
  database.TakeTables(std::move(tables));

  std::vector<std::int32_t> ids;
  for (const LensRow* lens : database.LensesOfProjector(1)) ids.push_back(lens->IdLens);
  // 6 and 8 share rank 0, then come 7 with rank 1 and 5 with rank 2. Lens 9 has a relation but no
  // lens row, so it is left out.
  EXPECT_EQ(ids, (std::vector<std::int32_t>{6, 8, 7, 5}));
  // Relations to 7 and 9 are both marked as default; 9 has the lower rank but no lens row.
  EXPECT_EQ(database.DefaultRelationOf(1)->IdLens, 7);
  // A relation that is not marked does not step in as the default.
  EXPECT_EQ(database.DefaultRelationOf(2), nullptr);
  EXPECT_TRUE(database.LensesOfProjector(3).empty());

  database.Clear();
  EXPECT_EQ(database.FindLens(5), nullptr);
  EXPECT_FALSE(database.Loaded());
}

}  // namespace
}  // namespace kavel
