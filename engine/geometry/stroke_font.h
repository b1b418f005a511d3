// A stroke font with the letters of the product name, for the casing's name plate. Thread-safe.
#pragma once

#include <string_view>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

inline constexpr std::string_view kNameOnCasing = "KavelEngine";

// Coordinates are in cap heights: 0 is the top of a capital and 1 is the baseline.
struct Glyph {
  double advance = 0.3;
  std::vector<std::vector<Point2>> strokes;
};

// Returns a blank glyph for characters that are not in the product name.
const Glyph& StrokeFontGlyph(char character);

// Spacing between adjacent letters.
inline constexpr double kLetterGap = 0.22;
double NameTextWidth();

}  // namespace kavel
