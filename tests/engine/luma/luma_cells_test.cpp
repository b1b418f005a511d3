/*
 * Divides lit polygons into cells and checks the grid, the edge refinement, the budgets and the
 * colouring. Build runs the whole path through BuildCells, while one test calls LayOutTiles and
 * MeasureTile itself to choose the budget already spent. `cells_` keeps measured tiles from one
 * Build to the next, which the test of recolouring relies on.
 */
#include "engine/luma/luma_cells.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/engine/luma/beams.h"

namespace kavel {
namespace {

// Facing the beam, in the scene's centimetres.
SceneQuad Quad(double left, double width, double height, double depth) {
  return {{{left, height / 2, depth},
           {left + width, height / 2, depth},
           {left + width, -height / 2, depth},
           {left, -height / 2, depth}}};
}

class Cells : public testing::Test {
 protected:
  const LumaCells::Summary& Build(const std::vector<SceneQuad>& polygons) {
    cells_.BuildCells(std::vector<QuadMesh>{polygons}, {set_, keys_}, settings_);
    return cells_.GetSummary();
  }

  LumaBeamSet set_ = {{MakeLumaBeam(TestSource())}};
  std::vector<std::uint64_t> keys_ = {1};
  LumaMapSettings settings_;
  LumaCells cells_{SerialLoop};
};

TEST_F(Cells, AGridFollowsTheCellSizeUpTo64Columns) {
  // 500 x 100 cm in cells of 10 cm gives 50 x 10. The second polygon would need 200 columns and is
  // held at 64.
  const LumaCells::Summary& built = Build({Quad(-250, 500, 100, 2000)});
  EXPECT_EQ(built.cells, 50 * 10);
  EXPECT_EQ(built.tiles, 7 * 3);
  EXPECT_EQ(Build({Quad(-1000, 2000, 10, 8000)}).cells, 64);
}

TEST_F(Cells, AnUnlitPolygonGetsOneCellOnRequest) {
  EXPECT_EQ(Build({Quad(0, 500, 100, -800)}).cells, 0);
  settings_.show_unlit = true;
  EXPECT_EQ(Build({Quad(0, 500, 100, -800)}).cells, 1);
}

TEST_F(Cells, AMeshLargerThanTheBeamGetsACellForEachLitPolygon) {
  // The picture reaches from -200 to 200, and ends inside a polygon on both sides.
  std::vector<SceneQuad> polygons;
  // Strip i spans i + 0.5 to i + 1.5, so those from -201 to 199 touch the picture: 401, of which
  // the first and last are cut by its edge.
  for (int i = -300; i < 300; ++i) polygons.push_back(Quad(i + 0.5, 1, 1, 800));
  settings_.edge_refinement = 0;
  EXPECT_EQ(Build(polygons).cells, 401);
  settings_.show_unlit = true;
  EXPECT_EQ(Build(polygons).cells, 600);
}

TEST_F(Cells, OnlyCellsOnAnEdgeAreQuartered) {
  // The beam ends 3 mm into this cell, so only the cells along its left side have a lit corner.
  for (const int refinement : {0, 1, 2, 4}) {
    settings_.edge_refinement = refinement;
    // Each pass splits the cells on the edge in four and drops the unlit right half, so the count
    // doubles: 4 passes give 16.
    EXPECT_EQ(Build({Quad(199.7, 10, 10, 800)}).cells, 1 << refinement);
    EXPECT_EQ(Build({Quad(0, 10, 10, 800)}).cells, 1);
  }
  // This cell is on the edge as well, but too small to split.
  EXPECT_EQ(Build({Quad(199.95, 0.14, 0.14, 800)}).cells, 1);
}

TEST_F(Cells, TooManySamplesCoarsenEveryGrid) {
  // 65 x 65 samples each, and 220,000 are allowed.
  std::vector<SceneQuad> polygons(52, Quad(-320, 640, 640, 8000));
  EXPECT_FALSE(Build(polygons).partial);
  polygons.push_back(polygons.back());
  const LumaCells::Summary& built = Build(polygons);
  EXPECT_TRUE(built.partial);
  // 52 x 4225 = 219,700 samples fit, but 53 x 4225 = 223,925 do not. Grids of 63 x 63 cells take
  // 64 x 64 samples, and 53 x 4096 = 217,088 fits again.
  EXPECT_EQ(built.cells, 53 * 63 * 63);
}

TEST_F(Cells, ASplitNeedsFiveSamplesAndThreeCellsOfTheBudget) {
  const SceneQuad polygons[] = {Quad(199.7, 10, 10, 800)};
  const QuadMesh meshes[] = {polygons};
  const LumaTile tile = LayOutTiles(meshes, {set_, keys_}, settings_, SerialLoop).runs.at(0).at(0);
  // The limits are 400,000 samples and 160,000 cells. A split adds 3 cells, as four replace one.
  // At five samples each, 399,995 leaves room for one split and 399,985 for three. 500,000 is past
  // the limit and must not wrap round to a large remainder.
  const struct {
    LumaCost spent;
    std::size_t cells;
    bool budget_hit;
  } cases[] = {{{399'996, 0}, 1, true},
               {{0, 159'998}, 1, true},
               {{500'000, 0}, 1, true},
               {{399'995, 159'997}, 2, true},
               {{399'985, 0}, 4, false}};
  for (const auto& c : cases) {
    RefinementBudget budget(c.spent);
    const MeasuredTile measured = MeasureTile(tile, set_, settings_, budget);
    EXPECT_EQ(measured.cells.size(), c.cells);
    EXPECT_EQ(measured.budget_hit, c.budget_hit);
  }
}

TEST_F(Cells, CachedTilesAreRecolouredWhenTheRangeMoves) {
  settings_.colour_table = {{0, 0, 0}, {1, 0, 0}};
  const auto first_colour = [this](bool linear) {
    cells_.ColourCells(settings_, linear);
    std::vector<Rgb> colours;
    cells_.ForEachTile([&](const MeasuredTile& tile) {
      for (const LumaCell& cell : tile.cells) colours.push_back(cell.colours[0]);
    });
    return colours.at(0);
  };
  Build({Quad(0, 1, 1, 800)});
  EXPECT_EQ(first_colour(false), (Rgb{1, 0, 0}));
  // Only the new polygon is measured. At 4 m it gets 4000 lux, so the first, with 1000, falls to
  // 0.25 of the range.
  EXPECT_EQ(Build({Quad(0, 1, 1, 800), Quad(0, 1, 1, 400)}).measured, 1);
  EXPECT_NEAR(first_colour(false).r, 0.25, 1e-5);
  EXPECT_NEAR(first_colour(true).r, std::pow(0.25, 2.2), 1e-5);
}

TEST(Colours, LumaScaleSamplesTheMapsColourTable) {
  // An empty table gives mid grey, and positions past 1 take the last colour.
  EXPECT_EQ(LumaScaleColour({}, 0.3), (Rgb{0.5, 0.5, 0.5}));
  const LumaMapSettings settings = {.colour_table = {{0, 0, 1}, {1, 0, 0}}};
  EXPECT_EQ(LumaScaleColour(settings, 0.25), (Rgb{0.25, 0, 0.75}));
  EXPECT_EQ(LumaScaleColour(settings, 7), (Rgb{1, 0, 0}));
}

}  // namespace
}  // namespace kavel
