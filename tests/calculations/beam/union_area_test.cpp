/*
 * Tests the area covered by a set of convex polygons, where shared parts count once. A table holds
 * shapes whose union is known by hand, including empty and unusable ones. A second test lays
 * random squares on a grid and compares the area with the number of covered cells.
 */
#include "calculations/beam/union_area.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <random>

namespace kavel {
namespace {

Polygon Square(double x, double y, double size = 1) {
  return {{x, y}, {x + size, y}, {x + size, y + size}, {x, y + size}};
}

TEST(UnionArea, CountsWhatIsSharedOnce) {
  const Polygon triangle = {{0, 0}, {1, 0}, {0, 1}};
  const Polygon reversed(triangle.rbegin(), triangle.rend());
  const Polygon broken = {{0, 0}, {1, 0}, {0, std::numeric_limits<double>::quiet_NaN()}};
  struct Case {
    const char* name;
    std::vector<Polygon> polygons;
    double area;
  };
  // The crossing triangles have area 2 each and share 1.25, which leaves 2.75. Reversing the order
  // of the corners must not change the area or cancel the other triangle. A polygon with a NaN
  // corner adds nothing and must not spoil the sum of the rest.
  const Case cases[] = {
      {"nothing", {}, 0},
      {"an empty one", {{}}, 0},
      {"one triangle", {triangle}, 0.5},
      {"the same reversed", {triangle, reversed}, 0.5},
      {"overlapping squares", {Square(0, 0), Square(0.5, 0)}, 1.5},
      {"one within the other", {Square(0, 0, 3), Square(1, 1)}, 9},
      {"side by side", {Square(0, 0), Square(1, 0)}, 2},
      {"crossing triangles", {{{0, 0}, {2, 0}, {1, 2}}, {{0, 1}, {1, -1}, {2, 1}}}, 2.75},
      {"no numbers", {broken, Square(0, 0)}, 1},
      {"no numbers alone", {broken}, 0},
  };
  for (const Case& c : cases) {
    EXPECT_NEAR(UnionAreaOfConvexPolygons(c.polygons), c.area, 1e-9) << c.name;
  }
}

TEST(UnionArea, AgreesWithCountingCells) {
  std::mt19937 random(5);
  std::uniform_int_distribution<int> place(0, 15), size(1, 8);
  for (int round = 0; round < 50; ++round) {
    std::vector<Polygon> squares;
    // The furthest cell is 15 + 8 - 1 = 22, so 24 cells a side hold any square drawn below.
    std::vector<bool> covered(24 * 24);
    for (int i = 0; i < 6; ++i) {
      const int x = place(random), y = place(random), s = size(random);
      squares.push_back(Square(x, y, s));
      for (int u = x; u < x + s; ++u) {
        for (int v = y; v < y + s; ++v) covered[24 * u + v] = true;
      }
    }
    // Corners are whole numbers, so the union is made of unit cells and their count is its exact
    // area.
    const auto cells = std::count(covered.begin(), covered.end(), true);
    ASSERT_NEAR(UnionAreaOfConvexPolygons(squares), cells, 1e-9);
  }
}

}  // namespace
}  // namespace kavel
