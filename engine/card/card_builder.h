// Builds test cards from their settings. Rasterising texts and decoding images is the expensive
// part, so a builder caches both. Any thread, several at once.
#pragma once

#include <array>
#include <filesystem>
#include <functional>
#include <string>

#include "engine/card/built_card.h"
#include "engine/card/card_cache.h"

namespace kavel {

struct CardImageFiles {
  std::array<std::filesystem::path, kCardEntries> names;  // by image entry; may be empty
  std::filesystem::path document_folder;                  // resolves relative names; may be empty
};

class CardBuilder {
 public:
  // Returns the file's pixels with 4 channels, or an empty buffer when it cannot be read.
  using ImageLoader = std::function<PixelBuffer(const std::filesystem::path&)>;

  // `font` holds the bytes of a TrueType font. Without a usable one, cards have no texts.
  CardBuilder(std::string font, ImageLoader load_image);

  // Never fails: a text or image that cannot be loaded, or for which there is no memory, is left
  // out.
  BuiltTestCard Build(const TestCardSettings& settings, const CardImageFiles& files,
                      bool linear_images);

 private:
  static constexpr std::size_t kTextBudget = 192 << 20;
  static constexpr std::size_t kImageBudget = 96 << 20;

  std::shared_ptr<const CardTextRaster> RasterOf(const CardTextItem& item, CardSize card);
  std::shared_ptr<const CardImage> ImageOf(const std::filesystem::path& file,
                                           std::int32_t target_width);

  const std::string font_;
  const ImageLoader load_image_;
  CardCache<CardTextRaster> texts_{kTextBudget};
  CardCache<CardImage> images_{kImageBudget};
};

}  // namespace kavel
