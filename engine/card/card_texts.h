// The texts on a test card: what they say, how they are styled, and their rasters. Any thread.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "engine/card/card_settings.h"
#include "engine/pictures/text_raster.h"

namespace kavel {

// The card blends with these, never with the raster's own colours, so that recolouring a text
// reuses its raster.
struct CardTextPaint {
  Rgb fillColour = {1, 1, 1};
  Rgb outlineColour = {0, 0, 0};
  double fillOpacity = 1;
  double outlineOpacity = 1;
};

struct CardTextItem {
  bool enabled = false;
  TextRunStyle style = {.text = "", .sizeToWidth = 0.05, .outlineWidth = 2};
  CardTextPaint paint;
};

// In drawing order: secondary block, title, footer, resolution, ratio, then the free texts.
using CardTextItems = std::array<CardTextItem, 5 + kCardEntries>;
CardTextItems BuildCardTextItems(const TestCardSettings& settings);

// "1920 x 1080".
std::string ResolutionLabelText(std::int32_t width, std::int32_t height);
// The explicit ratio if both parts are above 0, else that of the pixels in lowest terms. Unlike
// elsewhere, 8:5 is not shown as 16:10.
std::string CardRatioText(std::int32_t ratio_width, std::int32_t ratio_height, std::int32_t width,
                          std::int32_t height);
// Returns `second`, or an empty string when `first` already contains it.
std::string SuffixUnlessPresent(const std::string& first, const std::string& second);

// A text's masks with the bounding box of their non-zero pixels, in raster coordinates.
struct CardTextRaster {
  explicit CardTextRaster(TextRaster rendered);
  std::size_t Bytes() const { return masks.fill.size() + masks.outline.size(); }

  TextRaster masks;
  RasterRegion ink;
};

struct PlacedCardText {
  std::shared_ptr<const CardTextRaster> raster;  // null when there is nothing to draw
  CardTextPaint paint;
};

// `raster` may be null.
PlacedCardText PlaceCardText(const CardTextItem& item,
                             std::shared_ptr<const CardTextRaster> raster);

}  // namespace kavel
