// Colours as "#RRGGBB" and back. The channels are scaled, not converted. Thread-safe.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

// Upper case; channels are clamped to 0..1.
std::string HexColourText(const Rgb& colour);

// The "#" is optional, and two further characters (an alpha) are ignored.
std::optional<Rgb> ParseHexColour(std::string_view text);

}  // namespace kavel
