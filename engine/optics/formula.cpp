#include "engine/optics/formula.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_map>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace kavel {
namespace {

constexpr int kDeepest = 100;
constexpr double kSmallestDivisor = 1e-12;

// In substitution order: RMH must come before its substring MH.
constexpr std::array<std::string_view, 6> kVariableNames = {"RMH", "RMV", "MH", "MV", "SW", "L"};

// Placeholder bytes for the variables in a precompiled formula, in the order of their operations.
constexpr std::string_view kMarks = "\1\2\3\4";
constexpr std::array<std::string_view, 6> kMarkOfVariable = {"\1", "\2", "\1", "\2", "\3", "\4"};

template <class Texts>
std::string WithVariables(std::string text, const Texts& replacements) {
  for (std::size_t i = 0; i < kVariableNames.size(); ++i) {
    ReplaceAllInPlace(text, kVariableNames[i], replacements[i]);
  }
  return text;
}

std::string WithValues(const std::string& text, const FormulaValues& values) {
  const std::string h = std::to_string(values.matrix_h);
  const std::string v = std::to_string(values.matrix_v);
  return WithVariables(text, std::array{h, v, h, v, FixedNumberText(values.sw_m, 6),
                                        FixedNumberText(values.l_m, 6)});
}

// Returns the value that a length has after being formatted with six decimals and parsed again.
double AsWritten(double metres) {
  const double millionths = metres * 1e6;
  const double whole = std::nearbyint(millionths);
  // Near a tie, and for huge lengths, the product is too imprecise to predict the rounding.
  if (std::abs(millionths) < 1e12 && std::abs(millionths - whole) < 0.499) return whole / 1e6;
  return ReadNumberPrefix(FixedNumberText(metres, 6)).value;
}

struct FormulaCursor {
  std::string_view text;
  std::size_t position = 0;
  bool ok = true;
  int depth = 0;
  std::vector<FormulaStep> steps;

  // Returns the next non-white-space byte, or 0 at the end.
  char Next() {
    while (position < text.size() && kWhiteSpace.find(text[position]) != std::string_view::npos) {
      ++position;
    }
    return position < text.size() ? text[position] : '\0';
  }

  bool Take(char wanted) {
    if (Next() != wanted) return false;
    ++position;
    return true;
  }

  void Add(FormulaStep::Operation operation) { steps.push_back({operation}); }
};

void ParseFormulaExpression(FormulaCursor& cursor);

void ParseInParentheses(FormulaCursor& cursor) {
  cursor.ok = cursor.Take('(') && ++cursor.depth <= kDeepest;
  if (!cursor.ok) return;
  ParseFormulaExpression(cursor);
  cursor.ok = cursor.ok && cursor.Take(')');
  --cursor.depth;
}

bool TakeRootName(FormulaCursor& cursor) {
  constexpr std::string_view kName = "sqrt";
  if (LowerCase(cursor.text.substr(cursor.position, kName.size())) != kName) return false;
  cursor.position += kName.size();
  return true;
}

// Returns the longest prefix of `text` that could be part of a number. The number parser copies its
// input, so passing it the whole formula would take quadratic time.
std::string_view NumberReach(std::string_view text) {
  bool has_exponent_sign = false;
  std::size_t end = std::min<std::size_t>(text.size(), 1);
  for (; end < text.size() && text[end] != '*' && text[end] != '/'; ++end) {
    if (text[end] != '+' && text[end] != '-') continue;
    constexpr std::string_view kExponents = "eEpP";
    if (has_exponent_sign || kExponents.find(text[end - 1]) == std::string_view::npos) break;
    has_exponent_sign = true;
  }
  return text.substr(0, end);
}

void ParseNumber(FormulaCursor& cursor) {
  const std::string_view rest = cursor.text.substr(cursor.position);
  const std::size_t mark = rest.empty() ? std::string_view::npos : kMarks.find(rest[0]);
  if (mark != std::string_view::npos) {
    cursor.Add(static_cast<FormulaStep::Operation>(FormulaStep::kColumns + mark));
    ++cursor.position;
    return;
  }
  const NumberPrefix number = ReadNumberPrefix(NumberReach(rest));
  cursor.ok = number.length > 0;
  cursor.position += number.length;
  cursor.steps.push_back({FormulaStep::kConstant, number.value});
}

void ParseFormulaPrimary(FormulaCursor& cursor) {
  const char next = cursor.Next();
  if (TakeRootName(cursor)) {
    ParseInParentheses(cursor);
    cursor.Add(FormulaStep::kRoot);
  } else if (next == '(') {
    ParseInParentheses(cursor);
  } else {
    ParseNumber(cursor);
  }
}

// The first sign is an operator; a second one can only be part of a number.
void ParseSigned(FormulaCursor& cursor) {
  const bool negative = cursor.Take('-');
  if (!negative) cursor.Take('+');
  ParseFormulaPrimary(cursor);
  if (negative) cursor.Add(FormulaStep::kNegate);
}

void ParseFormulaTerm(FormulaCursor& cursor) {
  ParseSigned(cursor);
  while (cursor.ok) {
    const bool times = cursor.Take('*');
    if (!times && !cursor.Take('/')) return;
    ParseSigned(cursor);
    cursor.Add(times ? FormulaStep::kMultiply : FormulaStep::kDivide);
  }
}

void ParseFormulaExpression(FormulaCursor& cursor) {
  ParseFormulaTerm(cursor);
  while (cursor.ok) {
    const bool plus = cursor.Take('+');
    if (!plus && !cursor.Take('-')) return;
    ParseFormulaTerm(cursor);
    cursor.Add(plus ? FormulaStep::kAdd : FormulaStep::kSubtract);
  }
}

// Parses a whole formula into steps; empty if it is malformed.
std::vector<FormulaStep> ReadFormula(std::string_view text) {
  FormulaCursor cursor;
  cursor.text = text;
  ParseFormulaExpression(cursor);
  cursor.Next();
  if (!cursor.ok || cursor.position != text.size()) return {};
  return std::move(cursor.steps);
}

std::optional<double> Run(const std::vector<FormulaStep>& steps, const FormulaValues& values) {
  if (steps.empty()) return std::nullopt;
  // Each level of parentheses leaves at most a sum and a product on the stack.
  std::array<double, 2 * (kDeepest + 2)> operands;
  double* end = operands.data();
  for (const FormulaStep& step : steps) {
    switch (step.operation) {
      case FormulaStep::kConstant:
        *end++ = step.constant;
        break;
      case FormulaStep::kColumns:
        *end++ = values.matrix_h;
        break;
      case FormulaStep::kRows:
        *end++ = values.matrix_v;
        break;
      case FormulaStep::kWidth:
        *end++ = AsWritten(values.sw_m);
        break;
      case FormulaStep::kDistance:
        *end++ = AsWritten(values.l_m);
        break;
      case FormulaStep::kNegate:
        end[-1] = -end[-1];
        break;
      case FormulaStep::kRoot:
        if (end[-1] < 0) return std::nullopt;
        end[-1] = std::sqrt(end[-1]);
        break;
      case FormulaStep::kAdd:
        --end;
        end[-1] += *end;
        break;
      case FormulaStep::kSubtract:
        --end;
        end[-1] -= *end;
        break;
      case FormulaStep::kMultiply:
        --end;
        end[-1] *= *end;
        break;
      case FormulaStep::kDivide:
        --end;
        if (std::abs(*end) <= kSmallestDivisor) return std::nullopt;
        end[-1] /= *end;
        break;
    }
  }
  return operands[0];
}

}  // namespace

ParsedFormula::ParsedFormula(std::string_view text) : text_(text) {
  ReplaceAllInPlace(text_, "RACINE(", "sqrt(");
  std::replace(text_.begin(), text_.end(), ',', '.');
  if (text_.find_first_of(kMarks) != std::string::npos) text_.clear();  // invalid in any formula
  // If only operators separate numbers and variables, the parse does not depend on the values.
  steps_ = ReadFormula(WithVariables(text_, kMarkOfVariable));
  if (!steps_.empty()) text_ = {};
}

std::optional<double> ParsedFormula::Evaluate(const FormulaValues& values) const {
  if (!steps_.empty()) return Run(steps_, values);
  if (text_.empty()) return std::nullopt;
  return Run(ReadFormula(WithValues(text_, values)), values);
}

std::optional<double> EvaluateLensFormula(const std::string& formula, const FormulaValues& values) {
  constexpr std::size_t kMostRemembered = 1000, kLongestRemembered = 1000;
  if (formula.size() > kLongestRemembered) return ParsedFormula(formula).Evaluate(values);
  thread_local std::unordered_map<std::string, ParsedFormula> remembered;
  auto found = remembered.find(formula);
  if (found == remembered.end()) {
    if (remembered.size() == kMostRemembered) remembered.clear();
    found = remembered.emplace(formula, ParsedFormula(formula)).first;
  }
  return found->second.Evaluate(values);
}

double LensFormulaRatio(const std::string& formula, const FormulaValues& values) {
  // A solve evaluates dozens of formulas, and a damaged catalogue can hold arbitrarily long ones.
  constexpr std::size_t kLongest = 10000;
  if (formula.empty() || formula.size() > kLongest) return 0;
  const double ratio = EvaluateLensFormula(formula, values).value_or(0);
  return ratio > 0 && std::isfinite(ratio) ? ratio : 0;
}

}  // namespace kavel
