/*
 * Tests the comparison of a JSON result with the expected one. The table gives both as text with a
 * tolerance, and lists the differences and the largest numeric error that must be reported. NaN
 * has a test of its own because JSON text cannot express it.
 */
#include "calculations/comparison.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace kavel {
namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();

TEST(CompareJsonWithTolerance, NamesWhatDiffers) {
  // A tolerance is an absolute and a relative part, the latter scaled by the size of the expected
  // number: for -10 and 0.1 it allows 1, so an error of 1.5 fails. Extra keys in the actual object
  // pass, as "c" does, but missing ones are reported. Arrays of different lengths are reported
  // whole. Differences come in key order, since the JSON objects are sorted.
  const struct {
    const char *actual, *expected;
    Tolerance tolerance;
    double max_error;
    std::vector<std::string> differences;
  } cases[] = {
      {"1.005", "1", {0.01, 0}, 0.005, {}},
      {"1.02", "1", {0.01, 0}, 0.02, {": 1.02 instead of 1"}},
      {"10.9", "10", {0, 0.1}, 0.9, {}},
      {"-11.5", "-10", {0, 0.1}, 1.5, {": -11.5 instead of -10"}},
      {"1", "1.0", {0, 0}, 0, {}},
      {"null", "1", {}, 0, {": number expected, got null"}},
      {R"({"a": 1, "b": [1, 2, 3], "c": 5})",
       R"({"a": 1, "b": [1, 2]})",
       {},
       0,
       {"b: [1,2,3] instead of [1,2]"}},
      {R"({"p": {}})", R"({"p": {"x": 1}})", {}, 0, {"p.x: missing"}},
      {R"({"p": 3})", R"({"p": {"x": 1}})", {}, 0, {"p: object expected, got 3"}},
      {R"([1, "2"])", "[1, 2]", {}, 0, {R"([1]: number expected, got "2")"}},
      {R"({"z": [{"k": 2}], "b": true, "s": "é"})",
       R"({"z": [{"k": 5}], "b": 1, "s": "e"})",
       {},
       3,
       {"b: number expected, got true", R"(s: "é" instead of "e")", "z[0].k: 2 instead of 5"}},
      {"false", "null", {}, 0, {": false instead of null"}},
      {"null", "null", {}, 0, {}},
  };
  for (const auto& c : cases) {
    const Comparison comparison =
        CompareJsonWithTolerance(Json::parse(c.actual), Json::parse(c.expected), c.tolerance);
    EXPECT_EQ(comparison.differences, c.differences) << c.actual;
    EXPECT_NEAR(comparison.max_error, c.max_error, 1e-12) << c.actual;
  }
}

TEST(CompareJsonWithTolerance, NaNNeverPasses) {
  const Json actual = {std::nan(""), 3.0};
  // With an infinite tolerance 3 passes for 1, yet NaN must still fail. The message says null
  // because the JSON library writes NaN that way.
  const Comparison comparison = CompareJsonWithTolerance(actual, {1, 1}, {kInfinity, 0});
  EXPECT_EQ(comparison.differences, std::vector<std::string>{"[0]: null instead of 1"});
  EXPECT_EQ(comparison.max_error, kInfinity);
}

}  // namespace
}  // namespace kavel
