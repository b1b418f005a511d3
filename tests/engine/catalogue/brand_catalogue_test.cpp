/*
 * Checks how a brand's projectors are sorted by brightness and gathered into groups for a picker.
 * Groups refer to models by their index in the sorted item list, not by id, so the order of the
 * items decides every expected member list. Group 0 gathers all models and is also the answer when
 * a model isn't found. The later tests feed the same builder from database rows, which adds the
 * choice of name, brightness and series.
 */
#include "engine/catalogue/brand_catalogue.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

using Names = std::vector<std::string>;

Names ShortLabels(const BrandCatalogue& catalogue) {
  Names labels;
  for (const CatalogueGroup& group : catalogue.groups) labels.push_back(group.short_label);
  return labels;
}

TEST(BrandCatalogue, RanksSingleModelsBeforeSeriesAndBrightOnesFirst) {
  // Sorted by lumens the ids run 5, 4, 3, 2, 1, 6. Models without a series get a group of their
  // own ahead of the series. Slow precedes Fast because its best model has 9000 lumens against
  // 8000.
  const BrandCatalogue catalogue = BuildBrandCatalogue({{1, "B", "Slow", 3000},
                                                        {2, "AB", "Slow", 3000},
                                                        {3, "A", "", 5000},
                                                        {4, "C", "Fast", 8000},
                                                        {5, "D", "Slow", 9000},
                                                        {6, "E", "", 100}});
  EXPECT_TRUE(catalogue.has_all);
  EXPECT_EQ(ShortLabels(catalogue), (Names{"All", "A", "E", "Slow", "Fast"}));
  EXPECT_EQ(CountSeriesGroups(catalogue), 2);
  EXPECT_EQ(catalogue.groups[3].lumens, 9000);
  // Brightest first, and AB before B.
  EXPECT_EQ(GroupMembers(catalogue, 3), (std::vector<std::int32_t>{0, 3, 4}));
  EXPECT_EQ(catalogue.items[3].ref, 2);
  // An index outside the five groups, on either side, yields all the models.
  EXPECT_EQ(GroupMembers(catalogue, -1).size(), 6u);
  EXPECT_EQ(GroupMembers(catalogue, 5).size(), 6u);
  EXPECT_EQ(FindGroupOfModel(catalogue, 4), 4);
  EXPECT_EQ(FindGroupOfModel(catalogue, 77), 0);
  EXPECT_EQ(FirstModelOfCatalogue(catalogue), 5);
}

TEST(BrandCatalogue, StaysFlatWithoutTwoGroups) {
  // Neither two models without a series nor two models in one series produce groups, so even the
  // group for all is absent. The brighter model still comes first.
  for (const char* series : {"", "One"}) {
    const BrandCatalogue catalogue =
        BuildBrandCatalogue({{1, "dim", series, 1}, {2, "bright", series, 2}});
    EXPECT_TRUE(catalogue.groups.empty() && !catalogue.has_all);
    EXPECT_EQ(FirstModelOfCatalogue(catalogue), 2);
    EXPECT_EQ(FindGroupOfModel(catalogue, 1), 0);
  }
  EXPECT_EQ(FirstModelOfCatalogue(BuildBrandCatalogue({})), 0);
}

TEST(BrandCatalogue, ShortensSeriesToWhatTellsThemApart) {
  // The shared start and end are cut, then separators are trimmed. Pro is a whole label and also
  // the start of Pro Max, so cutting would empty it and both stay whole. In the pair with X only
  // the label left with a bare dash is kept whole. The accented letters are C3 89 and C3 88, or C3
  // 89 and C4 89, so a cut by bytes would split them.
  const struct {
    Names series, shortened;
  } cases[] = {
      {{"Line A Pro", "Line B Pro"}, {"A", "B"}},
      {{"Pro-1", "Pro_2"}, {"1", "2"}},
      {{"X100", "X200"}, {"1", "2"}},
      {{"Pro", "Pro Max"}, {"Pro", "Pro Max"}},
      {{"One", "Two"}, {"One", "Two"}},
      {{"X - ", "X 1 "}, {"X - ", "1"}},
      // These share only part of a UTF-8 character at the start or the end.
      {{"S\u00C9", "S\u00C8"}, {"\u00C9", "\u00C8"}},
      {{"\u00C9S", "\u0109S"}, {"\u00C9", "\u0109"}},
  };
  for (const auto& c : cases) {
    // Brightness 2 and 1 keep the groups in the order of the case.
    const BrandCatalogue catalogue =
        BuildBrandCatalogue({{1, "a", c.series[0], 2}, {2, "b", c.series[1], 1}});
    EXPECT_EQ(ShortLabels(catalogue), (Names{"All", c.shortened[0], c.shortened[1]}));
  }
}

TEST(BrandCatalogue, ReadsTheModelsOfABrand) {
  CatalogueTables tables;
  tables.Series = {{1, 1, "Pro"}};
  // Without an ISO value the ANSI one is used, but an ISO value of 0 counts as known and wins over
  // ANSI 9. Series 7 has no row, so that model is treated as one without a series.
  tables.Projectors = {{.IdProjector = 1, .IdBrand = 1, .LumensNormalANSI = 4200, .IdSerie = 1},
                       {.IdProjector = 2, .IdBrand = 2},
                       {.IdProjector = 3,
                        .IdBrand = 1,
                        .Ref = "R",
                        .LumensNormalISO = 0,
                        .LumensNormalANSI = 9,
                        .IdSerie = 7}};
  ProjectorDatabase database("");
  database.TakeTables(std::move(tables));
  const BrandCatalogue catalogue = BuildBrandCatalogueFromDatabase(database, 1);
  ASSERT_EQ(catalogue.items.size(), 2u);
  EXPECT_EQ(catalogue.items[0].name, "Projector");
  EXPECT_EQ(catalogue.items[0].lumens, 4200);
  EXPECT_EQ(catalogue.items[1].lumens, 0);
  EXPECT_EQ(ShortLabels(catalogue), (Names{"All", "R", "Pro"}));
  EXPECT_TRUE(BuildBrandCatalogueFromDatabase(database, 0).items.empty());
}

TEST(ListBrandProjectors, SelectsTheGroupOfTheModel) {
  CatalogueTables tables;
  tables.Series = {{1, 1, "One"}, {2, 1, "Two"}};
  for (std::int32_t id = 1; id <= 4; ++id) {
    ProjectorRow& row = tables.Projectors.emplace_back();
    row.IdProjector = id;
    row.IdBrand = 1;
    // Odd ids land in series 2 and even ids in series 1. Brightness grows with the id, so indices
    // 0 to 3 hold models 4, 3, 2, 1, and model 3 shares its group with model 1 as members 1 and 3.
    row.IdSerie = 1 + id % 2;
    row.LumensNormalISO = 1000 * id;
  }
  ProjectorDatabase database("nowhere");
  database.TakeTables(std::move(tables));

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
