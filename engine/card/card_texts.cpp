/*
 * Turns the card's settings into text items in drawing order, and later pairs each item with its
 * raster. An item's style shapes the raster, while its paint is applied only when the card is
 * blended. Items that would show nothing stay at their disabled default, which keeps the others at
 * their fixed places in the array. PlaceCardText applies the same idea to rasters without ink.
 */
#include "engine/card/card_texts.h"

#include <algorithm>
#include <utility>

#include "engine/card/card_layout.h"
#include "engine/display/image_ratio.h"

namespace kavel {
namespace {

constexpr double kOutlineToSize = 0.03;
// The title scale at which the title's size is its ink height.
constexpr double kNominalTitleScale = 0.7;

// What the texts of one card have in common.
struct TextLook {
  CardTextPaint paint;
  double outline_width = 0;    // pixels
  double outline_to_size = 0;  // overrides the width when above 0
};

// The opacities are not clamped here, since MakeCardTextItem multiplies them by the block's own
// first. In the soft style a text opacity of 1 and a block opacity of 0.5 give 0.325 for the fill
// and 0.225 for the outline.
CardTextPaint PaintOf(const TestCardSettings& settings) {
  const double opacity = settings.textOpacity;
  if (settings.softTextStyle) return {{0, 0, 0}, {1, 1, 1}, 0.65 * opacity, 0.45 * opacity};
  return {settings.textFillColour, settings.textOutlineColour, opacity, opacity};
}

CardTextItem MakeCardTextItem(const CardTextBlock& block, const TextLook& look) {
  const double opacity = std::clamp(block.opacity, 0.0, 1.0);
  const double fill_opacity = opacity * look.paint.fillOpacity;
  // The negated comparison also drops a NaN opacity. A text with an invisible fill goes entirely,
  // outline included.
  if (!block.enabled || block.text.empty() || !(fill_opacity > 0)) return {};
  CardTextItem item;
  item.enabled = true;
  item.style.text = block.text;
  item.style.sizeToWidth = block.size;
  item.style.alignX = block.x;
  item.style.alignY = block.y;
  item.style.outlineToSize = look.outline_to_size;
  item.style.outlineWidth = std::max(0.0, look.outline_width);
  item.paint = look.paint;
  item.paint.fillOpacity = std::min(1.0, fill_opacity);
  item.paint.outlineOpacity = std::min(1.0, opacity * look.paint.outlineOpacity);
  return item;
}

CardTextItem MakeTitleItem(const TestCardSettings& settings, const TextLook& look) {
  CardTextBlock block = settings.titleBlock;
  // A title scale of 0.7 leaves the block's size unchanged. With a scale of 1 and a size of 0.7,
  // the ink height is 1 / 0.7 * 0.7 = 1, the full card height.
  const double scale = std::clamp(settings.titleScale, 0.05, 1.0) / kNominalTitleScale;
  const double ink_height = std::clamp(scale * block.size, 0.0, 1.0);
  block.size = 0.05;  // used only without an ink height
  CardTextItem item = MakeCardTextItem(block, look);
  if (item.enabled) item.style.inkHeightToBox = ink_height;
  return item;
}

// The opacity is left out and so keeps its default of 1.
CardTextBlock LabelBlock(const CardLabel& label, std::string text) {
  return {label.enabled, std::move(text), label.x, label.y, label.size};
}

}  // namespace

CardTextItems BuildCardTextItems(const TestCardSettings& settings) {
  const double outline = DetailScaleOf(settings) * settings.textOutlineWidth;
  // The ratio must be 0 when the outline is, because a ratio above 0 overrides the width and would
  // bring the outline back.
  const TextLook large = {PaintOf(settings), outline, outline > 0 ? kOutlineToSize : 0};
  // Outside the soft style, small texts get no ratio, so their outline keeps its width in pixels
  // whatever their size.
  const TextLook small = settings.softTextStyle ? large : TextLook{large.paint, outline};
  const auto [width, height] = CardSizeOf(settings);
  const std::string ratio = CardRatioText(settings.ratioWidth, settings.ratioHeight, width, height);
  return {
      MakeCardTextItem(settings.secondaryBlock, large),
      MakeTitleItem(settings, large),
      MakeCardTextItem(settings.footerBlock, small),
      MakeCardTextItem(LabelBlock(settings.resolutionLabel, ResolutionLabelText(width, height)),
                       small),
      MakeCardTextItem(LabelBlock(settings.ratioLabel, ratio), small),
      MakeCardTextItem(settings.textEntries[0], small),
      MakeCardTextItem(settings.textEntries[1], small),
      MakeCardTextItem(settings.textEntries[2], small),
  };
}

std::string ResolutionLabelText(std::int32_t width, std::int32_t height) {
  return std::to_string(width) + " x " + std::to_string(height);
}

std::string CardRatioText(std::int32_t ratio_width, std::int32_t ratio_height, std::int32_t width,
                          std::int32_t height) {
  return ImageRatioText(width, height, /*prefer_16_10=*/false, ratio_width, ratio_height);
}

std::string SuffixUnlessPresent(const std::string& first, const std::string& second) {
  // The match may be anywhere in `first`, even inside a longer number: "16" is dropped after
  // "1600".
  return first.find(second) == std::string::npos ? second : std::string();
}

// `masks` is declared before `ink`, so it is already filled when the ink box is computed from it.
// Keep that order.
CardTextRaster::CardTextRaster(TextRaster rendered)
    : masks(std::move(rendered)),
      ink(InkBox(masks.outline.empty() ? masks.fill : masks.outline, masks.width, masks.height)) {}

PlacedCardText PlaceCardText(const CardTextItem& item,
                             std::shared_ptr<const CardTextRaster> raster) {
  // An ink box whose x0 is above its x1 counts as empty.
  const bool inked = raster != nullptr && raster->masks.valid && raster->ink.x0 <= raster->ink.x1;
  if (!item.enabled || !inked) return {};
  return {std::move(raster), item.paint};
}

}  // namespace kavel
