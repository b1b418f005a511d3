/*
 * Chooses the number of decimals from the style or the magnitude and leaves the digits to
 * FixedNumberText.
 */
#include "engine/display/numbers.h"

#include <algorithm>

#include "engine/base/number_text.h"

namespace kavel {
namespace {

constexpr std::int32_t kMostCharacters = 63;

// Returns 2 decimals below `small`, 1 below 10 * `small`, and 0 otherwise.
int DecimalsFrom(double small, double value) {
  // With `small` at 10, 9.5 gets two decimals, 42 one and 250 none. A negative value is below
  // `small`, so it gets two.
  return value < small ? 2 : value < 10 * small ? 1 : 0;
}

std::string TrimZeros(std::string text) {
  const std::size_t point = text.find('.');
  if (point == std::string::npos) return text;
  // "2.500" becomes "2.5" and "2.000" becomes "2.0". The minimum below matters for a text cut off
  // right after its point, which resize would otherwise lengthen.
  const std::size_t end = std::max(text.find_last_not_of('0') + 1, point + 2);
  text.resize(std::min(end, text.size()));
  return text;
}

}  // namespace

std::string FormatNumber(NumberStyle style, std::int32_t precision, bool trim, double value) {
  int decimals = std::clamp(precision, 0, kMostCharacters);
  if (style == kThreeDigits) decimals = DecimalsFrom(10, value);
  if (style == kTwoDigits) decimals = DecimalsFrom(1, value);
  if (style == kThreeDecimals) decimals = 3;
  const bool given = style < kThreeDigits || style > kThreeDecimals;
  const std::string text = FixedNumberText(value, decimals).substr(0, kMostCharacters);
  return given && trim ? TrimZeros(text) : text;
}

std::string FormatLux(double lux) {
  if (lux >= 10000) return FixedNumberText(lux / 1000, 1) + " klux";
  return FixedNumberText(lux, lux >= 100 ? 0 : 1) + " lux";
}

}  // namespace kavel
