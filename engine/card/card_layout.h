// The geometry that the sampler draws: the settings after clamping and scaling. Any thread.
#pragma once

#include <cstdint>

#include "engine/card/card_settings.h"

namespace kavel {

// Lengths are card pixels.
struct CardLayout : CardElements {
  double width = 1920;
  double height = 1200;
  double lineWidth = 1;
  double gridStep = 100;
  std::int32_t circleSkip = 1;
  double arrowHeight = 60;
  double arrowBorder = 1;
};

struct CardSize {
  std::int32_t width = 0;
  std::int32_t height = 0;

  friend bool operator==(const CardSize&, const CardSize&) = default;
};

// At least 1 x 1.
CardSize CardSizeOf(const TestCardSettings& settings);
// From 1 to 4.
std::int32_t DetailScaleOf(const TestCardSettings& settings);

CardLayout ComputeCardLayout(const TestCardSettings& settings);

// The layout for views, in which lines thinner than one pixel would vanish.
CardLayout ViewportCardLayout(CardLayout layout);

// The size of a texture of the card whose longer side is `max_edge`. With `no_scale`, a card that
// fits keeps its size.
CardSize FitCardImageSize(CardSize card, std::int32_t max_edge, bool no_scale);

}  // namespace kavel
