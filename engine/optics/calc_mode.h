// The calculation mode as documents store it. Plain values; safe on any thread.
#pragma once

#include <cstdint>

#include "engine/optics/lens_windows.h"

namespace kavel {

// The quantity that the user gives; the others follow from it.
enum class CalcMode : std::int32_t { kWidth = 1, kDistance = 2, kPixel = 3, kLux = 4 };

// An unset or damaged mode counts as the width mode.
constexpr CalcModeIndex ModeIndex(CalcMode mode) {
  switch (mode) {
    case CalcMode::kDistance:
      return kModeDistance;
    case CalcMode::kPixel:
      return kModePixel;
    case CalcMode::kLux:
      return kModeLux;
    default:
      return kModeWidth;
  }
}

}  // namespace kavel
