// The unit of length in scenes, the centimetre, in that of the formulas and the catalogue.
#pragma once

namespace kavel {

inline constexpr double kCentimetresPerMetre = 100;
// Not the same in the last bit as dividing by 100.
inline constexpr double kMetresPerCentimetre = 0.01;

}  // namespace kavel
