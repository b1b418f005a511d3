// Fractions from 0 to 1, such as colour channels, coverages and opacities.
#pragma once

#include <cstdint>

namespace kavel {

// NaN gives 0.
inline double ClampToUnit(double x) {
  return x > 0 ? (x < 1 ? x : 1) : 0;
}

// Clamps, then rounds to 0..255.
inline std::uint8_t UnitToByte(double x) {
  return static_cast<std::uint8_t>(ClampToUnit(x) * 255 + 0.5);
}

}  // namespace kavel
