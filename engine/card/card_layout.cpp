/*
 * Turns the settings of a card into the lengths to draw with, clamped to usable ranges and
 * multiplied by the detail scale, and works out texture sizes. The card's own size is clamped but
 * not scaled.
 */
#include "engine/card/card_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/math/counts.h"

namespace kavel {

CardSize CardSizeOf(const TestCardSettings& settings) {
  return {std::max(settings.width, 1), std::max(settings.height, 1)};
}

std::int32_t DetailScaleOf(const TestCardSettings& settings) {
  return std::clamp(settings.detailScale, 1, 4);
}

CardLayout ComputeCardLayout(const TestCardSettings& settings) {
  const CardSize size = CardSizeOf(settings);
  const double scale = DetailScaleOf(settings);
  CardLayout layout = {settings};
  layout.width = size.width;
  layout.height = size.height;
  // Unlike std::max, fmax also replaces a NaN setting by the minimum.
  layout.lineWidth = std::fmax(settings.lineWidth, 0.25) * scale;
  layout.gridStep = std::max(settings.gridStep, 4) * scale;
  layout.circleSkip = std::max(settings.circleSkip, 0);
  layout.arrowHeight = std::max(settings.arrowHeight, 4) * scale;
  layout.arrowBorder = std::fmax(settings.arrowBorder, 0) * scale;
  return layout;
}

CardLayout ViewportCardLayout(CardLayout layout) {
  layout.lineWidth = std::max(layout.lineWidth, 1.0);
  return layout;
}

CardSize FitCardImageSize(CardSize card, std::int32_t max_edge, bool no_scale) {
  const std::int32_t longer = std::max(card.width, card.height);
  if (no_scale && max_edge >= longer) return card;
  // A 1920 x 1200 card with a longest edge of 1024 gives 1024 x 640; a very narrow side still gets
  // 1 pixel.
  const auto fit = [&](double side) { return std::max(NearestCount(side * max_edge / longer), 1); };
  return {fit(card.width), fit(card.height)};
}

}  // namespace kavel
