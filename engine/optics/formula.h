// Throw-ratio formulas: the short texts of the catalogue that give a lens's widest or narrowest
// throw ratio from the pixel matrix and from the image width or the throw distance. Numbers,
// + - * /, parentheses and square roots, with RMH, RMV, MH, MV, SW and L for the values. Safe on
// any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace kavel {

// Metres. A formula of the width is given a distance of 0, and the other way round.
struct FormulaValues {
  std::int32_t matrix_h = 0;
  std::int32_t matrix_v = 0;
  double sw_m = 0;
  double l_m = 0;
};

// One step of a formula whose operands come before their operation.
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

// A formula that is read once and evaluated many times.
//
// By the rules of the language a value takes the place of its name in the text before anything is
// read, lengths with six decimals: at 1920 columns "1MH" is 11920. A text that reads the same
// whatever the values are is read ahead; any other is read at each evaluation.
class ParsedFormula {
 public:
  explicit ParsedFormula(std::string_view text);

  // Nothing when the text is empty or no formula, on a division by zero, on the root of a negative
  // number, and when parentheses lie more than 100 deep.
  std::optional<double> Evaluate(const FormulaValues& values) const;

 private:
  std::vector<FormulaStep> steps_;
  std::string text_;  // only of a formula that cannot be read ahead
};

// The same for a text; each thread remembers the formulas that it met.
std::optional<double> EvaluateLensFormula(const std::string& formula, const FormulaValues& values);

// The throw ratio that a formula gives, 0 when it gives none: no value, none above 0, or no end.
// A text of more than 10,000 characters gives none either.
double LensFormulaRatio(const std::string& formula, const FormulaValues& values);

}  // namespace kavel
