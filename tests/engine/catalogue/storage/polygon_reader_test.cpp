/*
 * Compares PolygonReader with a plain query that uses SQLite's own JSON functions, on chosen
 * texts, on random numbers and under a locale with a decimal comma. The two must agree on which
 * points count and on each coordinate, including the sign of zero. One test departs from this
 * comparison: an outline with too many corners is thinned out, so it is checked by its size, its
 * corners and its area.
 */
#include "engine/catalogue/storage/polygon_reader.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>

#include "engine/base/number_text.h"
#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/placement/polygon.h"
#include "tests/support/decimal_comma.h"

namespace kavel {
namespace {

// The reference result, using only SQLite's JSON functions.
std::vector<Point2> PointsOfSqlite(sqlite3* database, const std::string& polygon) {
  // One row comes back for each element of the array, or for each member if the outermost value is
  // an object. An element without a usable x or y gives NULL and is skipped, while the others
  // still count.
  SqliteStatement statement(
      database, "SELECT json_extract(value, '$.x'), json_extract(value, '$.y') FROM json_each(?)");
  statement.Bind(1, polygon);
  std::vector<Point2> points;
  while (statement.Step()) {
    if (!statement.IsNull(0) && !statement.IsNull(1)) {
      points.push_back({statement.Real(0), statement.Real(1)});
    }
  }
  return points;
}

class PolygonReaderTest : public testing::Test {
 protected:
  void SetUp() override {
    sqlite3* database = nullptr;
    ASSERT_EQ(sqlite3_open(":memory:", &database), SQLITE_OK);
    database_.reset(database);
  }

  // Distinguishes -0 from 0.
  void ExpectSamePoints(const std::string& polygon, const std::vector<Point2>& points) {
    const std::vector<Point2> expected = PointsOfSqlite(database_.get(), polygon);
    // Stopping here on a difference also guarantees equal lengths, so the loop can index both
    // lists.
    ASSERT_EQ(points, expected) << polygon;
    for (std::size_t i = 0; i < points.size(); ++i) {
      ASSERT_EQ(std::signbit(points[i].x), std::signbit(expected[i].x)) << polygon;
      ASSERT_EQ(std::signbit(points[i].y), std::signbit(expected[i].y)) << polygon;
    }
  }

  DatabaseHandle database_;
};

TEST_F(PolygonReaderTest, GivesThePointsThatSqliteGives) {
  PolygonReader reader(database_.get());
  struct Case {
    std::string polygon;
    std::size_t points;
  };
  // The odd values follow SQLite's conversions: the text "2 m" counts as 2, true as 1, and an
  // array or object as 0, so these points stay. A syntax error anywhere discards the whole
  // polygon, even the valid points before it.
  for (const Case& test : {
           Case{R"([{"x":0.5,"y":-0.25},{"x":1,"y":2}])", 2},
           Case{" [ {\t\"x\" : 1e-3 ,\r\n \"y\" : 2.5E+2 } ] ", 1},
           Case{R"([{"x":1,"y":2},{"x":3,"y":4},{"x":5}])", 2},
           Case{R"([{"y":1,"x":2,"z":3}])", 1},
           Case{R"([{"x":null,"y":2},{"x":3,"y":4}])", 1},
           Case{R"([{"x":"1.5","y":"2 m"}])", 1},
           Case{R"([{"x":true,"y":false}])", 1},
           Case{R"([{"x":1,"x":2,"y":3}])", 1},
           Case{R"([{"x":[1],"y":{"x":2}}])", 1},
           Case{R"([7,[8],null,{"x":1,"y":2}])", 1},
           Case{R"([{"x":1,"y":2},"text",{"x":3,"y":4}])", 1},
           Case{R"({"a":{"x":1,"y":2}})", 1},
           Case{R"([{"x":-0,"y":-0.0},{"x":0,"y":0.0},{"x":-0e5,"y":0e5}])", 3},
           Case{R"([{"x":1e400,"y":1e-400},{"x":1e30,"y":1e-30}])", 2},
           Case{R"([{"x":9223372036854775807,"y":9007199254740993}])", 1},
           Case{R"([{"x":0.1000000000000000055511151231257827,"y":123456789012345678901}])", 1},
           Case{"[]", 0},
           Case{"", 0},
           Case{"null", 0},
           Case{"not JSON", 0},
           Case{R"([{"x":1,"y":2})", 0},
           Case{R"([{"x":1,"y":2}] x)", 0},
           Case{R"([{"x":01,"y":2}])", 0},
           Case{R"([{"x":-,"y":2}])", 0},
           Case{R"([{"x":1e,"y":2}])", 0},
       }) {
    const std::vector<Point2> points = reader.Read(test.polygon);
    // The count is checked on its own because two readers that agree could still both be wrong.
    EXPECT_EQ(points.size(), test.points) << test.polygon;
    ExpectSamePoints(test.polygon, points);
  }
  // Only recent versions of SQLite read these.
  for (const char* polygon : {R"([{"x":1,"y":2},])", R"([{"x":1.,"y":2}])", R"([{"x":.5,"y":2}])",
                              R"([{"x":+1,"y":2}])"}) {
    ExpectSamePoints(polygon, reader.Read(polygon));
  }
}

// The outline has 5001 points on the arc and one at the centre, 5002 in all, of which 1000 remain.
// The first point, the end of the arc at index 998 and the centre are sharp corners and must
// survive exactly.
TEST_F(PolygonReaderTest, ThinsOutAnOutlineOfTooManyCornersAndKeepsItsShape) {
  // Three quarters of a unit circle, closed through its centre.
  constexpr int kSegments = 5000;
  std::string text = "[";
  for (int i = 0; i <= kSegments; ++i) {
    const double angle = 1.5 * std::numbers::pi * i / kSegments;
    // With twelve decimals, the cosine at the end of the arc, about 1e-16 in doubles, is written
    // as zero. That allows the exact comparison with (0, -1) below.
    text += R"({"x":)" + FixedNumberText(std::cos(angle), 12) + R"(,"y":)" +
            FixedNumberText(std::sin(angle), 12) + "},";
  }
  PolygonReader reader(database_.get());
  const std::vector<Point2> points = reader.Read(text + R"({"x":0,"y":0}])");
  ASSERT_EQ(points.size(), 1000u);
  EXPECT_EQ(SquaredDistance(points.front(), {1, 0}), 0);
  EXPECT_EQ(SquaredDistance(points[998], {0, -1}), 0);
  EXPECT_EQ(SquaredDistance(points.back(), {0, 0}), 0);
  // An arc cut into 998 equal steps loses about 9e-6 of its area, so the tolerance leaves room for
  // little more than an even thinning.
  EXPECT_NEAR(SignedArea(points), 0.75 * std::numbers::pi, 2e-5);

  // A corner at infinity makes distances useless, yet the result must still respect the limit of
  // 1000.
  EXPECT_EQ(reader.Read(text + R"({"x":1e400,"y":1e400}])").size(), 1000u);
}

TEST_F(PolygonReaderTest, RoundsEveryNumberAsSqliteDoes) {
  PolygonReader reader(database_.get());
  // The fixed seed repeats the same numbers on each run, so a failure can be reproduced.
  std::mt19937_64 random(7);
  const auto number = [&random]() -> std::string {
    const double value = std::uniform_real_distribution(-2.0, 2.0)(random);
    // The four forms are up to 19 decimals, the shortest text, the shortest text at scales from
    // 2^-100 to 2^99, and up to 18 digits with an exponent from 0 down to -29.
    switch (random() % 4) {
      case 0:
        return FixedNumberText(value, static_cast<int>(random() % 20));
      case 1:
        return ShortNumberText(value);
      case 2:
        return ShortNumberText(std::ldexp(value, static_cast<int>(random() % 200) - 100));
      default:
        return std::to_string(random() % 1000000000000000000) + "e-" +
               std::to_string(random() % 30);
    }
  };
  // Sixty points stay far below the limit at which corners are removed, so each of the 18000
  // numbers is compared.
  for (int polygon = 0; polygon < 150; ++polygon) {
    std::string text = "[";
    for (int point = 0; point < 60; ++point) {
      text += (point == 0 ? "{\"x\":" : ",{\"x\":") + number() + ",\"y\":" + number() + "}";
    }
    text += "]";
    const std::vector<Point2> points = reader.Read(text);
    ASSERT_EQ(points.size(), 60u);
    ExpectSamePoints(text, points);
  }
}

// Both take the SQLite path: a number with ambiguous rounding, and an unusual format.
TEST_F(PolygonReaderTest, KeepsFractionsWithADecimalComma) {
  // A conversion that follows such a locale stops at the point and would read 1.5 as 1.
  ExpectWithDecimalComma([this] {
    PolygonReader reader(database_.get());
    EXPECT_EQ(reader.Read(R"([{"x":6.123233995736766e-17,"y":0.5}])"),
              (std::vector<Point2>{{6.123233995736766e-17, 0.5}}));
    EXPECT_EQ(reader.Read(R"([{"y":1.5,"x":0.25}])"), (std::vector<Point2>{{0.25, 1.5}}));
  });
}

}  // namespace
}  // namespace kavel
