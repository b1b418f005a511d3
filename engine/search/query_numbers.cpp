/*
 * Turns typed numbers into doubles and into tests, applies those tests to catalogue figures, and
 * writes both back as text. ParseNumberTest tries a range first, then a leading operator, and both
 * paths read their numbers through ParseDecimal, so they accept the same spellings. The resulting
 * NumberTest is applied to a single number by Passes or to an interval by ReachedBy. One operator
 * table serves parsing and display. Unreadable input comes back as an empty optional.
 */
#include "engine/search/query_numbers.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/text.h"

namespace kavel {
namespace {

struct OperatorText {
  std::string_view text;
  CompareOp op;
};

// The longer ones come first, so that a prefix match finds them.
constexpr OperatorText kOperators[] = {{">=", CompareOp::kAtLeast},
                                       {"<=", CompareOp::kAtMost},
                                       {">", CompareOp::kAbove},
                                       {"<", CompareOp::kBelow},
                                       {"=", CompareOp::kEqual}};

bool AllDigits(std::string_view text) {
  return std::ranges::all_of(text, IsDigit);
}

// Splits at the first dash after the first character: "1.2-2" gives 1.2 and 2, and "-5--2" splits
// at index 2 into -5 and -2.
std::optional<NumberTest> ParseRange(std::string_view text) {
  const std::size_t dash = text.find('-', 1);  // one at the start is a sign
  if (dash == std::string_view::npos) return std::nullopt;
  const std::optional<double> a = ParseDecimal(text.substr(0, dash));
  const std::optional<double> b = ParseDecimal(text.substr(dash + 1));
  if (!a || !b) return std::nullopt;
  // Ordered here because ReachedBy relies on value <= upper; "2-1.2" means the same as "1.2-2".
  return NumberTest{CompareOp::kBetween, std::min(*a, *b), std::max(*a, *b)};
}

}  // namespace

bool NumberTest::Passes(double number) const {
  if (op != CompareOp::kEqual) return ReachedBy(number, number);
  // The tolerance grows with the value but has a floor of 1e-6: it is 0.025 for 25000 and 0.000001
  // for 0.36.
  return std::abs(number - value) <= std::max(1.0, std::abs(value)) * 1e-6;
}

bool NumberTest::ReachedBy(double low, double high) const {
  switch (op) {
    case CompareOp::kAtLeast:
      return high >= value;
    case CompareOp::kAtMost:
      return low <= value;
    case CompareOp::kAbove:
      return high > value;
    case CompareOp::kBelow:
      return low < value;
    case CompareOp::kEqual:
      return low <= value && value <= high;
    case CompareOp::kBetween:
      break;
  }
  // Two intervals overlap if each starts before the other ends: 1.2 - 2 meets 1.8 to 2.5, but not
  // 2.1 to 2.5.
  return value <= high && low <= upper;
}

std::string NumberTest::Text() const {
  // Ranges must leave here, since the table has no entry for them and the lookup below
  // dereferences what it finds.
  if (op == CompareOp::kBetween) return FormatQueryNumber(value) + " - " + FormatQueryNumber(upper);
  const std::string_view sign = std::ranges::find(kOperators, op, &OperatorText::op)->text;
  return std::string(sign) + " " + FormatQueryNumber(value);
}

std::string_view TrimBlanks(std::string_view text) {
  return Trimmed(text, kQueryBlanks);
}

CompareOp CompareOpFromText(std::string_view text, CompareOp fallback) {
  const auto found = std::ranges::find(kOperators, text, &OperatorText::text);
  return found != std::end(kOperators) ? found->op : fallback;
}

std::optional<double> ParseDecimal(std::string_view text) {
  text = TrimBlanks(text);
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  const std::string_view whole = text.substr(0, text.find_first_of(".,"));
  // Without a separator, whole.size() + 1 lies past the end and substr would throw; the clamp
  // yields an empty fraction instead. In "1.2.3" the fraction is "2.3", which the digit check
  // rejects.
  const std::string_view fraction = text.substr(std::min(whole.size() + 1, text.size()));
  if (!AllDigits(whole) || !AllDigits(fraction)) return std::nullopt;
  // Correctly rounded, so that a typed 0.36 equals the catalogue's 0.36.
  const std::optional<double> number = ReadNumber(std::string(whole).append(".").append(fraction));
  if (!number) return std::nullopt;
  const double finite = std::min(*number, std::numeric_limits<double>::max());
  return negative ? -finite : finite;
}

std::optional<NumberTest> ParseNumberTest(std::string_view text, CompareOp op) {
  text = TrimBlanks(text);
  // A range wins over the operator passed in, so the result is kBetween whatever `op` was.
  if (const std::optional<NumberTest> range = ParseRange(text)) return range;
  for (const OperatorText& candidate : kOperators) {
    if (!text.starts_with(candidate.text)) continue;
    op = candidate.op;
    text.remove_prefix(candidate.text.size());
    break;
  }
  const std::optional<double> number = ParseDecimal(text);
  if (!number) return std::nullopt;
  return NumberTest{op, *number};
}

std::string FormatGrouped(double number) {
  // Grouping works on the absolute value, because a minus sign would count as a digit: -123456
  // would become "- 123 456".
  std::string text = FixedNumberText(std::abs(number), 0);
  // Goes from right to left, so an inserted blank never shifts the positions still to come:
  // 1234567, 1234 567, 1 234 567.
  for (std::size_t end = text.size(); end > 3; end -= 3) text.insert(end - 3, 1, ' ');
  return number < 0 ? '-' + text : text;
}

std::string FormatQueryNumber(double number) {
  if (std::abs(number - std::round(number)) < 1e-9) return FormatGrouped(number);
  std::string text = FixedNumberText(number, 2);
  // Stops at the decimal point, so zeros before it stay: "1.50" becomes "1.5", and "10.00" becomes
  // "10." and then "10".
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
  return text;
}

}  // namespace kavel
