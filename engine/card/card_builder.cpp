/*
 * Assembles a test card from its settings, taking the costly parts from two caches. Build computes
 * the layout, then goes through the text items and the image entries, fetching a raster or image
 * for each and placing it. Cache keys hold what shapes the cached pixels, so cards that differ
 * only in other settings share entries. A missing raster or image is passed on as null.
 */
#include "engine/card/card_builder.h"

#include <cstdio>
#include <new>
#include <utility>

#include "engine/base/file_stamp.h"

namespace kavel {
namespace {

// Everything that shapes the masks. Colours and opacities do not.
std::string TextKey(const TextRunStyle& style, CardSize card) {
  // Only numbers are formatted here, and eight of them fit easily. The text has no length limit,
  // so it is joined on outside the buffer.
  char geometry[192];
  std::snprintf(geometry, sizeof geometry, "|%d|%d|%.6g|%.6g|%.6g|%.6g|%.6g|%.6g", card.width,
                card.height, style.sizeToWidth, style.alignX, style.alignY, style.outlineWidth,
                style.inkHeightToBox, style.outlineToSize);
  return style.text + geometry;
}

// An edited file gets a new key, and its old entry ages out.
std::string ImageKey(const std::filesystem::path& file, std::int32_t target_width) {
  // The stamp is taken at each lookup, so a change to the file is noticed at the next build.
  const FileStamp stamp = StampOfFile(file);
  // The width is part of the key because the cached image is already scaled down to it.
  return file.string() + '|' + std::to_string(target_width) + '|' +
         std::to_string(stamp.modified_ns) + '|' + std::to_string(stamp.size) + '|' +
         std::to_string(stamp.file_number);
}

}  // namespace

CardBuilder::CardBuilder(std::string font, ImageLoader load_image)
    : font_(std::move(font)), load_image_(std::move(load_image)) {}

BuiltTestCard CardBuilder::Build(const TestCardSettings& settings, const CardImageFiles& files,
                                 bool linear_images) {
  const CardSize size = CardSizeOf(settings);
  BuiltTestCard card;
  card.layout = ComputeCardLayout(settings);
  card.greyscale = settings.greyscale;
  card.invert = settings.invert;
  card.linearImages = linear_images;
  for (const CardTextItem& item : BuildCardTextItems(settings)) {
    // Disabled items are placed too, with a null raster, so that the indices in `texts` keep
    // matching the items and imageLayer stays correct.
    card.texts.push_back(PlaceCardText(item, RasterOf(item, size)));
  }
  for (std::size_t i = 0; i < kCardEntries; ++i) {
    const CardImageEntry& entry = settings.imageEntries[i];
    // Relative to files.names, the index is shared with the settings' image entries, so both must
    // list the images in the same order.
    const std::filesystem::path file = ResolveCardImageFile(files.names[i], files.document_folder);
    const std::int32_t target_width = CardImageTargetWidth(entry, size.width);
    card.images.push_back(PlaceCardImage(entry, size, ImageOf(file, target_width)));
  }
  return card;
}

std::shared_ptr<const CardTextRaster> CardBuilder::RasterOf(const CardTextItem& item,
                                                            CardSize card) {
  if (!item.enabled || font_.empty()) return nullptr;
  const FontBytes font(reinterpret_cast<const std::uint8_t*>(font_.data()), font_.size());
  // The key must cover every input of the rendering that can vary between calls. The font is
  // absent from it, so changing font_ during the builder's life would return rasters of the old
  // font.
  return texts_.FindOrMake(TextKey(item.style, card), [&] {
    return CardTextRaster(RenderTextRun(item.style, card.width, card.height, font));
  });
}

std::shared_ptr<const CardImage> CardBuilder::ImageOf(const std::filesystem::path& file,
                                                      std::int32_t target_width) {
  if (file.empty() || target_width < 1) return nullptr;
  try {
    // A file that does not load is cached as an empty image, so that it is not tried again.
    return images_.FindOrMake(ImageKey(file, target_width),
                              [&] { return DownsampleCardImage(load_image_(file), target_width); });
  } catch (const std::bad_alloc&) {
    // Running out of memory gives the same result as an entry without a file, so the build goes
    // on. Other exceptions leave Build.
    return nullptr;
  }
}

}  // namespace kavel
