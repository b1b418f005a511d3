/*
 * Checks that a brand's projector list opens on the series group of the given model, and what it
 * holds when the model, brand or database is absent.
 */
#include "engine/settings/brand_projectors.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(ListBrandProjectors, SelectsTheGroupOfTheModel) {
  CatalogueTables tables;
  tables.Series = {{1, 1, "One"}, {2, 1, "Two"}};
  for (std::int32_t id = 1; id <= 4; ++id) {
    ProjectorRow& row = tables.Projectors.emplace_back();
    row.IdProjector = id;
    row.IdBrand = 1;
    // Odd ids get series 2 and even ids series 1.
    row.IdSerie = 1 + id % 2;
    row.LumensNormalISO = 1000 * id;
  }
  ProjectorDatabase database("nowhere");
  database.TakeTables(std::move(tables));

  // Members are positions in a list that runs from id 4 down to 1, so models 3 and 1 are at 1 and
  // 3. An unknown model selects group 0 with all four.
  const struct {
    const ProjectorDatabase* database;
    std::int32_t brand, model, group;
    std::vector<std::int32_t> members;
  } cases[] = {
      {&database, 1, 3, 2, {1, 3}},
      {&database, 1, 4, 1, {0, 2}},
      {&database, 1, 99, 0, {0, 1, 2, 3}},
      {&database, 0, 3, 0, {}},
      {nullptr, 1, 3, 0, {}},
  };
  for (const auto& c : cases) {
    const BrandProjectors list = ListBrandProjectors(c.database, c.brand, c.model);
    EXPECT_EQ(list.selected_group, c.group) << c.model;
    EXPECT_EQ(list.selected_model, c.model);
    EXPECT_EQ(list.members, c.members) << c.model;
  }
}

}  // namespace
}  // namespace kavel
