// Numbers as the user reads them: as many decimals as their size makes useful, the same in every
// locale. Safe on any thread.
#pragma once

#include <cstdint>
#include <string>

namespace kavel {

enum NumberStyle : std::int32_t {
  kThreeDigits = 0,  // 9.99, 99.9, 999
  kTwoDigits = 1,    // 0.99, 9.9, 99
  kThreeDecimals = 2,
  kGivenDecimals = 3,  // any other value means the same
};

// `precision` and `trim` count for kGivenDecimals alone: how many decimals, and whether zeros at
// the end go, all but the first decimal. Texts are cut after 63 characters.
std::string FormatNumber(NumberStyle style, std::int32_t precision, bool trim, double value);
inline std::string FormatNumber(NumberStyle style, double value) {
  return FormatNumber(style, 0, false, value);
}

inline std::string FormatThrowRatio(double throw_ratio) {
  return FormatNumber(kThreeDigits, throw_ratio);
}

// An illuminance with its unit, lux or klux.
std::string FormatLux(double lux);

}  // namespace kavel
