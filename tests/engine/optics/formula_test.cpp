/*
 * Checks the evaluator for lens formulas, short arithmetic texts over the pixel counts and the
 * lengths SW and L. A table fixes the grammar, and a slow reference that writes the values into
 * the text before parsing is compared bit for bit with the parsed form that takes its values
 * later. The remaining tests set limits on nesting, running time and text length.
 */
#include "engine/optics/formula.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace kavel {
namespace {

constexpr FormulaValues kValues{1920, 1080, 2, 3};

TEST(LensFormula, GivesTheValueOfTheText) {
  // An empty value means the formula is refused. RACINE is a square root like SQRT: 1920 * 1080 =
  // 2073600, its root is 1440, and / 1000 gives 1.44. A comma works as a decimal point, and two
  // signs in a row are accepted but three are not. A divisor of 1e-12 is refused like zero, while
  // 2e-12 still divides.
  const struct {
    const char* formula;
    std::optional<double> value;
  } cases[] = {
      {"1,5*SW", 3},
      {"RACINE(RMH*RMV)/1000", 1.44},
      {"MH/MV - RMH/RMV", 0},
      {"2*-L", -6},
      {"8-3-2", 3},
      {"8/2/2", 2},
      {"1+2*3", 7},
      {" \t7 \n", 7},
      {"SQRT (4)", 2},
      {"Sqrt(4)", 2},
      {"1/0.01", 100},
      {"--5", 5},
      {"-+5", -5},
      {"0x10 + 1e1", 26},
      {"1e+1*2e-1", 2},
      {"+(3)", 3},
      {"sqrt(0)", 0},
      // Substitution is textual: digits next to a variable join its value.
      {"1MH", 11920},
      {"MH5", 19205},
      {"1e-L", std::nullopt},
      {".MH", .1920},
      {"LL", std::nullopt},
      {"--L", 3},
      {"", std::nullopt},
      {"  ", std::nullopt},
      {"2 3", std::nullopt},
      {"4)", std::nullopt},
      {"(1+2", std::nullopt},
      {"---5", std::nullopt},
      {"sqrt 4", std::nullopt},
      {"sqrt(-1)", std::nullopt},
      {"1/0", std::nullopt},
      {"1/1e-12", std::nullopt},
      {"1/2e-12", 5e11},
      {"1/(SW-SW)", std::nullopt},
      {"sw*2", std::nullopt},
      {"\1", std::nullopt},
      {"1+", std::nullopt},
  };
  for (const auto& c : cases) {
    const std::optional<double> value = EvaluateLensFormula(c.formula, kValues);
    EXPECT_EQ(value.has_value(), c.value.has_value()) << c.formula;
    // Refused formulas compare as 0 with 0 here; the check above has already told them apart from
    // a real 0.
    EXPECT_DOUBLE_EQ(value.value_or(0), c.value.value_or(0)) << c.formula;
  }
}

// The reference semantics: substitute the values into the text, then parse it.
std::optional<double> EvaluateWritten(std::string text, const FormulaValues& v) {
  const std::pair<const char*, std::string> names[] = {
      {"RMH", std::to_string(v.matrix_h)}, {"RMV", std::to_string(v.matrix_v)},
      {"MH", std::to_string(v.matrix_h)},  {"MV", std::to_string(v.matrix_v)},
      {"SW", FixedNumberText(v.sw_m, 6)},  {"L", FixedNumberText(v.l_m, 6)}};
  // Longer names have to come first: replacing MH before RMH would turn RMH into R1920, which no
  // longer reads as a variable.
  for (const auto& [name, value] : names) ReplaceAllInPlace(text, name, value);
  // No variable is left in the text, so the empty values passed here have no effect.
  return ParsedFormula(text).Evaluate({});
}

TEST(LensFormula, ReadAheadGivesTheSameBits) {
  const char* formulas[] = {
      "L",     "-L",      "--L",  "2-L",         "2--L",    "2*+L",    "- L",     "-(L)", "2L",
      "L2",    "L.5",     ".L",   "1e-MH",       "1eMH",    "0xMH",    "MHx1",    "MHe1", "nan(MH)",
      "SWL",   "SW L",    "SW-L", "SW*L/MH+RMV", "RRMHMH",  "L(2)",    "sqrt(L)", "1/L",  "1/SW",
      "MV/MH", "(SW)(L)", "infL", "SW/-MV",      "L-1e+SW", "MHMV/SW", "5-L*-SW"};
  const double inf = std::numeric_limits<double>::infinity();
  // Lengths are written with six decimals, so several of these sit at or near a rounding tie: 4e-7
  // becomes zero, and 3.1234565 and 3.1234575 depend on their exact binary value. The others bring
  // in a negative zero, very large and very small numbers, infinities and NaN.
  const double lengths[] = {0,         2.5,     3.1234565, 3.1234575,   0.0078125,
                            4e-7,      5e-7,    -4e-7,     -2.75,       -0.0,
                            0.1 + 0.2, 1e6 / 3, 1e13,      1e300,       123456.7891234,
                            5e-324,    inf,     -inf,      std::nan("")};
  for (const char* formula : formulas) {
    const ParsedFormula parsed(formula);
    for (const double length : lengths) {
      for (const std::int32_t pixels : {1920, 0, 3, -5, std::numeric_limits<int32_t>::min()}) {
        const FormulaValues values{pixels, 1080, length / 3, length};
        const std::optional<double> value = parsed.Evaluate(values);
        const std::optional<double> written = EvaluateWritten(formula, values);
        ASSERT_EQ(value.has_value(), written.has_value()) << formula << " " << length;
        // NaN can have many bit patterns, so two NaN results count as equal. Two empty results
        // have nothing to compare.
        if (!value || (std::isnan(*value) && std::isnan(*written))) continue;
        // Comparing bits also tells -0.0 from 0.0, which == would not.
        ASSERT_EQ(std::bit_cast<std::uint64_t>(*value), std::bit_cast<std::uint64_t>(*written))
            << formula << " " << length << " " << pixels;
      }
    }
  }
}

std::string Repeated(const std::string& text, int times) {
  std::string repeated;
  for (int i = 0; i < times; ++i) repeated += text;
  return repeated;
}

TEST(LensFormula, ParenthesesNestAHundredDeep) {
  const auto nested = [](const std::string& open, int depth) {
    return Repeated(open, depth) + "16" + Repeated(")", depth);
  };
  // Each repetition opens one parenthesis, so this is exactly a hundred deep, the deepest nesting
  // that is accepted.
  EXPECT_TRUE(EvaluateLensFormula(nested("1+2*(1+2*", 100), {}).has_value());
  EXPECT_EQ(EvaluateLensFormula(nested("(", 100), {}), 16);
  EXPECT_EQ(EvaluateLensFormula(nested("(", 101), {}), std::nullopt);
  EXPECT_EQ(EvaluateLensFormula(nested("sqrt(", 101), {}), std::nullopt);
  EXPECT_EQ(EvaluateLensFormula(Repeated("(", 1'000'000), {}), std::nullopt);
  // Depth has to fall again at each closing parenthesis: 200 groups side by side are only two deep
  // and add up to 200 + 1.
  EXPECT_EQ(EvaluateLensFormula(Repeated("((1))+", 200) + "1", {}), 201);
}

// Quadratic running time would take minutes here.
TEST(LensFormula, EndlessTextsEndSoon) {
  constexpr int kTimes = 200'000;
  EXPECT_EQ(EvaluateLensFormula(Repeated("1+", kTimes) + "1", {}), kTimes + 1);
  // In 0xe+ the e is a hexadecimal digit worth 14, so the plus after it must be read as an
  // addition and not as the sign of an exponent.
  EXPECT_EQ(EvaluateLensFormula(Repeated("0xe+", kTimes) + "0", {}), 14. * kTimes);
  EXPECT_EQ(EvaluateLensFormula(Repeated("L*", kTimes) + "--L", {0, 0, 0, 1}), 1);
  EXPECT_EQ(EvaluateLensFormula(Repeated("L", kTimes), {}), std::nullopt);
}

TEST(LensFormula, RatioIsPositiveAndFiniteOrZero) {
  const std::pair<const char*, double> cases[] = {{"1.5", 1.5}, {"-3", 0},    {"", 0},
                                                  {"no", 0},    {"1e999", 0}, {"nan", 0}};
  for (const auto& [formula, ratio] : cases) {
    EXPECT_EQ(LensFormulaRatio(formula, kValues), ratio) << formula;
  }
  // This text has 4999 * 2 + 2 = 10000 characters and is still evaluated. The next one has 10001
  // and gives 0, although EvaluateLensFormula above takes far longer texts.
  EXPECT_EQ(LensFormulaRatio(Repeated("1+", 4999) + "10", kValues), 5009);
  EXPECT_EQ(LensFormulaRatio(Repeated("1+", 5000) + "1", kValues), 0);
}

}  // namespace
}  // namespace kavel
