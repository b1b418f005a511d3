// The colours in which a view shows a projector's beam and screen. Pure functions.
#pragma once

#include <cstdint>

#include "engine/pictures/colour_ramp.h"

namespace kavel {

enum class SlideMode : std::int32_t { kSlide = 0, kFlatColour = 2 };

constexpr Rgb PickColourByMode(SlideMode mode, const Rgb& flat, const Rgb& colour) {
  return mode == SlideMode::kFlatColour ? flat : colour;
}

// White while no slide is shown, and while an image fills the beam.
constexpr Rgb PickColourOrWhite(bool show_slide, bool has_image, SlideMode mode, const Rgb& flat,
                                const Rgb& colour) {
  if (!show_slide || (has_image && mode != SlideMode::kFlatColour)) return {1, 1, 1};
  return PickColourByMode(mode, flat, colour);
}

}  // namespace kavel
