// Throw-ratio formulas: catalogue expressions that compute a lens's minimum or maximum throw ratio
// from the pixel matrix and the image width or throw distance. They support numbers, + - * /,
// parentheses, sqrt() or RACINE(), and the variables MH or RMH (pixel columns), MV or RMV (pixel
// rows), SW (image width) and L (throw distance). A comma is a decimal point. Thread-safe.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace kavel {

// Lengths are in metres. Width formulas get a distance of 0, and distance formulas a width of 0.
struct FormulaValues {
  std::int32_t matrix_h = 0;
  std::int32_t matrix_v = 0;
  double sw_m = 0;
  double l_m = 0;
};

// One step of a formula in postfix order.
struct FormulaStep {
  enum Operation : std::uint8_t {
    kConstant,
    kColumns,
    kRows,
    kWidth,
    kDistance,
    kNegate,
    kRoot,
    kAdd,
    kSubtract,
    kMultiply,
    kDivide
  };
  Operation operation = kConstant;
  double constant = 0;
};

// A formula that is parsed once and evaluated many times.
//
// The language substitutes variables textually before parsing, lengths with six decimals: at 1920
// columns "1MH" is 11920. A formula whose structure does not depend on the values is precompiled;
// any other is parsed on each evaluation.
class ParsedFormula {
 public:
  explicit ParsedFormula(std::string_view text);

  // Returns nullopt for an empty or malformed formula, a division by zero, the root of a negative
  // number, or parentheses nested more than 100 deep.
  std::optional<double> Evaluate(const FormulaValues& values) const;

 private:
  std::vector<FormulaStep> steps_;
  std::string text_;  // set only if the formula cannot be precompiled
};

// Evaluates a formula string. Parsed formulas are cached per thread.
std::optional<double> EvaluateLensFormula(const std::string& formula, const FormulaValues& values);

// Returns the formula's throw ratio, or 0 if evaluation fails, the result is not positive and
// finite, or the formula is longer than 10,000 characters.
double LensFormulaRatio(const std::string& formula, const FormulaValues& values);

}  // namespace kavel
