// The letters of the product's name as lines, for the plate on a casing. Safe on any thread.
#pragma once

#include <string_view>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

inline constexpr std::string_view kNameOnCasing = "KavelEngine";

// In heights of a capital: 0 is the top of capitals and 1 the line that letters stand on.
struct Glyph {
  double advance = 0.3;
  std::vector<std::vector<Point2>> strokes;
};

// A gap without strokes for a character that is not in the name.
const Glyph& StrokeFontGlyph(char character);

// Between the ends of two neighbouring letters.
inline constexpr double kLetterGap = 0.22;
double NameTextWidth();

}  // namespace kavel
