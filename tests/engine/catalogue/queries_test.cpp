/*
 * Checks the queries that feed choices of brands, projectors, lenses and accessories from a
 * ProjectorDatabase. Rows are moved in from memory with TakeTables, while the lens models for
 * preloading are read from a scratch file. The lens tests share one fixture, whose relations cover
 * swapped and unknown ratios, missing lens rows and missing defaults.
 */
#include "engine/catalogue/queries.h"

#include <gtest/gtest.h>

#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

using Names = std::vector<std::string>;

Names LabelsOf(const std::vector<LookupRow>& rows) {
  Names labels;
  for (const LookupRow& row : rows) labels.push_back(row.Label);
  return labels;
}

TEST(CatalogueQueries, ListsChoicesByNameInByteOrder) {
  CatalogueTables tables;
  tables.Brands = {{1, "beta"}, {2, "Beta"}, {3, "Alpha"}, {4, "Beta"}};
  // Names fall back from Label to Ref, here "Ba", and then to the word "Projector".
  tables.Projectors = {{.IdProjector = 1, .IdBrand = 1, .Label = "b"},
                       {.IdProjector = 2, .IdBrand = 1, .Label = "", .Ref = "Ba"},
                       {.IdProjector = 3, .IdBrand = 1},
                       {.IdProjector = 4, .IdBrand = 2, .Label = "B"}};
  ProjectorDatabase database("");
  database.TakeTables(std::move(tables));

  const std::vector<LookupRow> brands = Brands(database);
  // Capitals sort before small letters in byte order, so "beta" comes last.
  EXPECT_EQ(LabelsOf(brands), (Names{"Alpha", "Beta", "Beta", "beta"}));
  EXPECT_EQ(brands[1].Id, 2);
  // Brand 0 lists the projectors of all brands; an unknown brand, as below, lists none.
  EXPECT_EQ(LabelsOf(ProjectorCycle(database, 0)), (Names{"B", "Ba", "Projector", "b"}));
  EXPECT_EQ(LabelsOf(ProjectorCycle(database, 1)), (Names{"Ba", "Projector", "b"}));
  EXPECT_TRUE(ProjectorCycle(database, 9).empty());
}

// Projector 1: lens 10 is its default, 11 comes first by rank, 12 has unknown ratios.
// Projector 2: its default lens has no row. Projector 3: a lens, no default. Projector 4: none.
class LensQueries : public testing::Test {
 protected:
  LensQueries() : database_(file_.Path()) {
    CatalogueTables tables;
    tables.Projectors = {
        {.IdProjector = 1}, {.IdProjector = 2}, {.IdProjector = 3}, {.IdProjector = 4}};
    tables.Lenses = {{.IdLens = 10, .Model3DName = "wide"},
                     {.IdLens = 11, .Model3DName = "tele"},
                     {.IdLens = 12, .Model3DName = "wide"},
                     {.IdLens = 13, .Model3DName = "broken"},
                     {.IdLens = 14}};
    // Lens 10 has its ratios swapped, so the clamp must sort them to 1.2 and 1.8.
    tables.Relations = {Fits(1, 10, 1.8, 1.2, 5), Fits(1, 11, 2, 3, 1), Fits(1, 12, 0, 0, 6),
                        Fits(1, 13, 1, 1, 7),     Fits(1, 14, 1, 1, 8), Fits(2, 99, 1, 1, 0),
                        Fits(2, 11, 1, 1, 0),     Fits(3, 10, 1, 2, 0)};
    // The indexes follow the order above: 0 is projector 1 with lens 10, and 5 is projector 2 with
    // lens 99. Inserting a relation before them moves the defaults.
    tables.Relations[0].IsDefault = tables.Relations[5].IsDefault = true;
    database_.TakeTables(std::move(tables));
  }

  static RelationRow Fits(std::int32_t projector, std::int32_t lens, double min, double max,
                          std::int32_t rank) {
    RelationRow row;
    row.IdProjector = projector;
    row.IdLens = lens;
    row.CommercialRatioMin = min;
    row.CommercialRatioMax = max;
    row.PriorityLensesRange = rank;
    return row;
  }

  // Must stay declared before database_, which takes its path while being constructed.
  ModelFile file_;
  ProjectorDatabase database_;
};

TEST_F(LensQueries, FindTheDefaultLens) {
  // Indexed by projector. Projector 2 falls back to lens 11 because 99 has no row, and 3 takes its
  // only lens without a default mark. 0, 4 and 5 have none.
  const std::int32_t expected[] = {0, 10, 11, 10, 0, 0};
  for (std::int32_t projector = 0; projector < 6; ++projector) {
    EXPECT_EQ(DefaultLensIdOf(database_, projector), expected[projector]) << projector;
  }
}

// A lens that does not fit gives way to the marked default. Projector 3 has no such mark, so 77 is
// handed back with ratio 0, although DefaultLensIdOf would name lens 10.
TEST_F(LensQueries, BringTheThrowRatioIntoTheRangeOfTheLensThatServes) {
  const struct {
    std::int32_t projector, lens;
    double asked;
    std::int32_t served;
    double ratio;
  } cases[] = {
      {1, 10, 0, 10, 1.2},   {1, 10, 3, 10, 1.8},
      {1, 10, 1.5, 10, 1.5}, {1, 12, 0.5, 12, 0.01},  // unknown ratios clamp to 0.01
      {1, 77, 9, 10, 1.8},                            // does not fit; uses the default
      {1, 0, -1, 10, 1.2},   {3, 77, 1, 77, 0},
      {4, 0, 1, 0, 0},       {9, 10, 1, 10, 0},
  };
  for (const auto& c : cases) {
    const LensThrowClamp result = ClampThrowRatioToLens(database_, c.projector, c.lens, c.asked);
    EXPECT_EQ(result.IdLens, c.served) << c.projector << " " << c.lens;
    EXPECT_DOUBLE_EQ(result.ThrowRatio, c.ratio) << c.projector << " " << c.lens;
    // A found relation never clamps below 0.01, so a ratio of 0 means that there was none.
    EXPECT_EQ(result.RelationFound, c.ratio > 0);
    EXPECT_EQ(result.ProjectorFound, c.projector < 9);
  }
}

TEST_F(LensQueries, PreloadEachOtherLensModelUntilTheyAreStopped) {
  file_.AddModel("wide", R"({"meshes": [{"vertices": [[0, 0, 0]]}]})");
  file_.AddModel("tele", R"({"meshes": [{"vertices": [[0, 0, 0]]}]})");
  file_.AddModel("broken", "{");
  // Names follow lens rank. "wide" serves lenses 10 and 12 but appears once, and lens 14 is the
  // one left out.
  EXPECT_EQ(LensModelNamesOf(database_, 1, 14), (Names{"tele", "wide", "broken"}));
  EXPECT_EQ(LensModelNamesOf(database_, 1, 11), (Names{"wide", "broken"}));
  EXPECT_TRUE(LensModelNamesOf(database_, 0, 0).empty());

  int asked = 0;
  // The callback is asked before each model: the first answer lets "tele" load, and the second
  // stops the run at one.
  EXPECT_EQ(PreloadLensModels(database_, 1, 0, [&] { return ++asked == 2; }), 1u);
  // "broken" cannot be parsed and is not counted, while "tele" counts again although it was loaded
  // before.
  EXPECT_EQ(PreloadLensModels(database_, 1, 0, [] { return false; }), 2u);
}

TEST(CatalogueQueries, TellAccessoriesWithTheirConflictsAndFrames) {
  CatalogueTables tables;
  tables.Accessories = {{.IdAccessory = 1}, {.IdAccessory = 2}, {.IdAccessory = 3}};
  tables.AccessoryFrame = {{.IdAccessory = 1}, {.IdAccessory = 3}, {.IdAccessory = 4}};
  tables.ProjectorAccessories = {{5, 2}, {5, 1}, {5, 4}, {5, 2}};
  tables.RelationAccessories = {{5, 7, 2}};
  tables.RelationAccessoryConflict = {{5, 7, 1, 2}};
  ProjectorDatabase database("");
  database.TakeTables(std::move(tables));

  // Turns each result into plain numbers: accessory, whether it came by the relation, and conflict
  // type.
  const auto listed = [&](std::int32_t projector, std::int32_t lens) {
    std::vector<std::array<int, 3>> rows;
    for (const AccessoryConflict& c : AccessoryConflictsOf(database, projector, lens)) {
      rows.push_back({c.IdAccessory, c.ViaRelation, c.ConflictType});
    }
    return rows;
  };
  using Rows = std::vector<std::array<int, 3>>;
  // The projector's own accessories come first in row order, with repeats kept, then those of the
  // relation. Accessory 4 is listed although it has no row.
  EXPECT_EQ(listed(5, 7), (Rows{{2, 0, 0}, {1, 0, 2}, {4, 0, 0}, {2, 0, 0}, {2, 1, 0}}));
  // Without a lens, neither the relation's accessories nor its conflict for accessory 1 apply.
  EXPECT_EQ(listed(5, 0), (Rows{{2, 0, 0}, {1, 0, 0}, {4, 0, 0}, {2, 0, 0}}));
  EXPECT_TRUE(listed(0, 7).empty());

  const OfferedFrame frame = FrameOf(database, 5, 1);
  ASSERT_NE(frame.accessory, nullptr);
  EXPECT_EQ(frame.frame->IdAccessory, 1);
  // Not a frame; not offered; no accessory row; invalid ids.
  for (const auto& [projector, accessory] : {std::pair{5, 2}, {5, 3}, {5, 4}, {0, 1}, {5, 0}}) {
    const OfferedFrame none = FrameOf(database, projector, accessory);
    // Both pointers must be null together: accessory 4 has a frame row, but it may not be returned
    // alone.
    EXPECT_TRUE(none.accessory == nullptr && none.frame == nullptr) << projector << accessory;
  }
}

}  // namespace
}  // namespace kavel
