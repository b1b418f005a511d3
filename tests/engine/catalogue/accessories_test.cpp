/*
 * Checks how a projector's linked accessories become menu entries, and how a menu choice plus
 * hand-picked ids becomes a mounted setup. One fixture fills the tables and a model file, and the
 * menu, setup and detail tests all read the same rows, so changing one row can shift the
 * expectations of several tests. Two further tests need no database: one turns an old flag into a
 * choice, the other feeds a watch step by step, where a result depends on the steps before it.
 */
#include "engine/catalogue/accessories.h"

#include <gtest/gtest.h>

#include "engine/catalogue/stack_frames.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

// Projector 1 with lens 2: accessories 10 to 12 are frames, 20 to 22 caps, 30 to 33 others.
// Those that end in 2 collide with the lens, those that end in 1 are shadowed. 39 has no row.
class Accessories : public testing::Test {
 protected:
  Accessories() : database_(file_.Path()) {
    CatalogueTables tables;
    tables.AccessoryType = {{1, "Frame"}, {2, "CaP"}, {3, "Handle"}, {4, "Lens cap"}};
    tables.FrameType = {{1, "Flying"}};
    // Type 9 has no row, so Plate is listed without a kind. Type 4 shows that a kind whose name
    // merely contains the word cap still belongs in the menu.
    tables.Accessories = {Row(10, 1, "Basic"), Row(11, 1, ""),      Row(12, 1, "Heavy"),
                          Row(20, 2, "Cap"),   Row(21, 2, "Cap"),   Row(22, 2, "Cap"),
                          Row(30, 3, "Grip"),  Row(31, 9, "Plate"), Row(32, 3, ""),
                          Row(33, 4, "Cover")};
    // Index 8 is accessory 32, whose label is empty, so its menu entry falls back to this
    // reference.
    tables.Accessories[8].Ref = "H-32";
    tables.PbrMaterial = {{.IdPbrMaterial = 6, .Label = "Steel"}};
    tables.Accessories[0].IdPbrMaterial = 6;
    tables.Accessories[0].Weight = 12;
    tables.Accessories[0].Model3DName = tables.Accessories[6].Model3DName = "box";
    tables.AccessoryFrame = {{.IdAccessory = 10, .IdFrameType = 1, .StackHeight = 0.6},
                             {.IdAccessory = 11},
                             {.IdAccessory = 12, .IdFrameType = 1},
                             {.IdAccessory = 39}};
    // Menus are expected sorted by name, so this link order must not show through.
    for (const std::int32_t id : {39, 10, 30, 11, 31, 12, 32, 20, 33, 21, 22}) {
      tables.ProjectorAccessories.push_back({1, id});
    }
    // The last digit doubles as the conflict kind: 11 gives 1, shadowed, and 22 gives 2, collides.
    for (const std::int32_t id : {11, 12, 21, 22, 31, 32}) {
      tables.RelationAccessoryConflict.push_back({1, 2, id, id % 10});
    }
    database_.TakeTables(std::move(tables));
    // The model is stored after the tables are handed over, so its mesh has to be fetched on
    // demand.
    file_.AddModel("box", R"({"meshes": [{"vertices": [[1, 0, 0], [-1, 3, 0], [0, 0, 4]],
                                          "faces": [[0, 1, 2]]}]})");
  }

  static AccessoryRow Row(std::int32_t id, std::int32_t type, const char* label) {
    AccessoryRow row;
    row.IdAccessory = id;
    row.IdAccessoryType = type;
    row.Label = label;
    return row;
  }

  // A menu value is the accessory id plus 1000, which keeps it apart from 0, no choice, and 1, the
  // custom frame.
  std::vector<std::string> Menu(std::int32_t lens, bool frames) const {
    std::vector<std::string> names;
    for (const AccessoryChoice& choice : DescribeAccessoryConflicts(database_, 1, lens, frames)) {
      EXPECT_EQ(choice.Value, choice.IdAccessory + 1000);
      names.push_back(choice.Name);
    }
    return names;
  }

  // Members are built in declaration order, and the database takes its path from this one, so it
  // must stay first.
  ModelFile file_;
  ProjectorDatabase database_;
};

using Names = std::vector<std::string>;

template <class Row>
std::vector<std::int32_t> Ids(const std::vector<Row>& rows) {
  std::vector<std::int32_t> ids;
  for (const Row& row : rows) ids.push_back(row.IdAccessory);
  return ids;
}
using IdList = std::vector<std::int32_t>;

TEST_F(Accessories, MenusNameKindAndConflictAndLeaveOutCaps) {
  EXPECT_EQ(Menu(2, true), (Names{"Basic (Flying)", "Frame -- shadowed by the lens",
                                  "Heavy (Flying) -- collides with the lens"}));
  EXPECT_EQ(Menu(2, false), (Names{"Handle - Grip", "Handle - H-32 -- collides with the lens",
                                   "Lens cap - Cover", "Plate -- shadowed by the lens"}));
  EXPECT_EQ(Menu(0, false), (Names{"Handle - Grip", "Handle - H-32", "Lens cap - Cover", "Plate"}));
}

TEST_F(Accessories, SetupHoldsWhatIsMountedAndWhatCollides) {
  // In the first case the second 30, the 0, the cap 20, the frame 10 and the unknown 77 all drop
  // out. Accessory 32 stays mounted although it collides, and is reported as clashing as well.
  // Caps behave differently: 22 is left out when it collides, while the shadowed 21 remains.
  // Without a lens there are no conflicts, so 22 returns.
  const struct {
    std::int32_t lens, choice;
    IdList by_hand;
    std::int32_t frame;
    IdList caps, mounted, clashing;
  } cases[] = {
      {2, 1010, {30, 30, 0, 32, 20, 10, 77}, 10, {20, 21}, {30, 32}, {32}},
      {2, 1012, {31}, 12, {20, 21}, {31}, {12}},
      {0, 1012, {32}, 12, {20, 21, 22}, {32}, {}},
      {2, 1030, {}, 0, {20, 21}, {}, {}},  // not a frame
      {2, 1000, {}, 0, {20, 21}, {}, {}},
      {2, 1, {}, 0, {20, 21}, {}, {}},
  };
  for (const auto& c : cases) {
    const StackSetup setup = ResolveStackSetup(database_, 1, c.lens, c.choice, c.by_hand);
    EXPECT_EQ(setup.IsCustomFrame, c.choice == 1);
    EXPECT_EQ(setup.Frame.IdAccessory, c.frame) << c.choice;
    EXPECT_EQ(setup.Frame.Found, c.frame != 0) << c.choice;
    EXPECT_EQ(Ids(setup.Caps), c.caps) << c.choice;
    EXPECT_EQ(Ids(setup.HandAccessories), c.mounted) << c.choice;
    EXPECT_EQ(Ids(setup.Clashing), c.clashing) << c.choice;
  }
  // Without a projector nothing is resolved, yet the choice is still handed back.
  const StackSetup nothing = ResolveStackSetup(database_, 0, 2, 1010, {30});
  EXPECT_TRUE(!nothing.Frame.Found && nothing.Caps.empty() && nothing.HandAccessories.empty());
  EXPECT_EQ(nothing.Choice, 1010);
}

TEST_F(Accessories, DetailsComeFromRowsAndModels) {
  const StackSetup setup = ResolveStackSetup(database_, 1, 2, 1010, {30, 31});
  EXPECT_EQ(setup.Frame.StackHeight, 0.6);
  EXPECT_EQ(setup.Frame.Weight, 12);
  EXPECT_EQ(setup.Frame.IdPbrMaterial, 6);
  EXPECT_TRUE(setup.Frame.HasBounds && setup.Frame.HasFaces);
  // The extents of the box: x runs from -1 to 1, y from 0 to 3, z from 0 to 4.
  EXPECT_EQ(setup.Frame.Size, (std::array<double, 3>{2, 3, 4}));
  EXPECT_TRUE(setup.HandAccessories[0].HasMesh);
  EXPECT_FALSE(setup.HandAccessories[1].HasMesh);

  // Here the frame is named by its plain accessory id, not by the menu value.
  EXPECT_EQ(ResolveFrameChoice(database_, 1, 2, 10).Size, setup.Frame.Size);
  EXPECT_FALSE(ResolveFrameChoice(database_, 1, 2, 39).Found);
  EXPECT_FALSE(ResolveFrameChoice(database_, 1, 2, 0).Found);
  // A frame already marked as found loses that mark when its accessory row is absent, even though
  // a frame row for 39 exists.
  FrameChoice rowless;
  rowless.Found = true;
  rowless.IdAccessory = 39;
  FillFrameDetails(database_, rowless);
  EXPECT_FALSE(rowless.Found);
}

TEST(AccessoryRules, LegacyFlagStandsForTheCustomFrameOnlyWithoutAChoice) {
  EXPECT_EQ(ResolveStackFrameChoice(0, true), 1);
  EXPECT_EQ(ResolveStackFrameChoice(0, false), 0);
  EXPECT_EQ(ResolveStackFrameChoice(1003, true), 1003);
}

TEST(AccessoryRules, OnlyANewLensOnTheSameProjectorPutsAccessoriesInQuestion) {
  const struct {
    std::int32_t projector, lens;
    bool selected, remove;
  } steps[] = {{5, 7, true, false},  {5, 8, true, true},  {5, 8, true, false}, {6, 8, true, false},
               {6, 9, false, false}, {6, 9, true, false}, {6, 0, true, true}};
  // The watch carries over between steps. Lens 9 is remembered even while nothing is selected, so
  // selecting something afterwards doesn't count as a change, whereas going from 9 to no lens
  // does.
  LensWatch watch;
  for (const auto& s : steps) {
    EXPECT_EQ(WatchLensForClashingAccessories(watch, s.projector, s.lens, s.selected), s.remove)
        << s.projector << " " << s.lens;
  }
}

}  // namespace
}  // namespace kavel
