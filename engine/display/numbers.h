// Locale-independent number formatting for display, with a precision that suits the magnitude.
// Thread-safe.
#pragma once

#include <cstdint>
#include <string>

namespace kavel {

enum NumberStyle : std::int32_t {
  kThreeDigits = 0,  // 9.99, 99.9, 999
  kTwoDigits = 1,    // 0.99, 9.9, 99
  kThreeDecimals = 2,
  kGivenDecimals = 3,  // also used for unknown values
};

// `precision` (the number of decimals) and `trim` (drop trailing zeros, keeping one decimal) apply
// only to kGivenDecimals. The result is truncated to 63 characters.
std::string FormatNumber(NumberStyle style, std::int32_t precision, bool trim, double value);
inline std::string FormatNumber(NumberStyle style, double value) {
  return FormatNumber(style, 0, false, value);
}

inline std::string FormatThrowRatio(double throw_ratio) {
  return FormatNumber(kThreeDigits, throw_ratio);
}

// Formats an illuminance with its unit, lux or klux.
std::string FormatLux(double lux);

}  // namespace kavel
