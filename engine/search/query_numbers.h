// The numbers of a query: how they are typed, compared and shown. Thread-safe.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace kavel {

enum class CompareOp { kAtLeast, kAtMost, kAbove, kBelow, kEqual, kBetween };

struct NumberTest {
  CompareOp op = CompareOp::kEqual;
  double value = 0;
  double upper = 0;  // for kBetween

  // Equality allows for a relative error of 1e-6.
  bool Passes(double number) const;
  // Whether some number from `low` to `high` passes. Equality is exact.
  bool ReachedBy(double low, double high) const;
  // For example ">= 25 000" or "1.2 - 2".
  std::string Text() const;

  friend bool operator==(const NumberTest&, const NumberTest&) = default;
};

// The characters that separate the words of a query.
inline constexpr std::string_view kQueryBlanks = " \t";
std::string_view TrimBlanks(std::string_view text);

// Returns `fallback` for anything but the five comparison operators.
CompareOp CompareOpFromText(std::string_view text, CompareOp fallback);

// Accepts a sign, digits and one decimal point or comma; no exponent and no unit. A number beyond
// the range of a double becomes the largest one.
std::optional<double> ParseDecimal(std::string_view text);

// Reads a range such as "1.2-2", or a number. An operator before the number overrides `op`.
std::optional<NumberTest> ParseNumberTest(std::string_view text, CompareOp op);

// Rounded, with a blank between groups of three digits.
std::string FormatGrouped(double number);
// Grouped if it is whole, otherwise with up to two decimals.
std::string FormatQueryNumber(double number);

}  // namespace kavel
