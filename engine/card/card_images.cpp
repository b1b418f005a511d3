/*
 * Prepares the image overlays for the sampler. ResolveCardImageFile finds the file,
 * CardImageTargetWidth says how wide it will be shown, DownsampleCardImage reduces the pixels
 * towards that width, and PlaceCardImage sets the rectangle. The target width and the placed width
 * both come from ShownWidth, so an entry that is not shown gets a target of 0 and an empty
 * placement.
 */
#include "engine/card/card_images.h"

#include <algorithm>
#include <array>
#include <cassert>
#include <cmath>
#include <utility>

#include "engine/math/unit_range.h"

namespace kavel {
namespace {

bool IsFile(const std::filesystem::path& path) {
  // This overload reports failures without throwing; a path that cannot be examined counts as no
  // file.
  std::error_code unknown;
  return std::filesystem::is_regular_file(path, unknown);
}

// In card pixels; 0 for an entry that is off, invisible or narrower than one pixel.
double ShownWidth(const CardImageEntry& entry, std::int32_t card_width) {
  const double width = ClampToUnit(entry.widthFraction) * card_width;
  return entry.enabled && entry.opacity > 0 && width >= 1 ? width : 0;
}

// Appends the premultiplied mean of a square block. Rows below the source are left out: a very flat
// image has fewer rows than a block.
void AppendBlockMean(const PixelBuffer& rgba, std::size_t left, std::size_t top, std::size_t side,
                     std::vector<std::uint8_t>& out) {
  const std::size_t bottom = std::min<std::size_t>(top + side, rgba.height);
  std::array<double, 4> sums = {};
  for (std::size_t y = top; y < bottom; ++y) {
    const std::uint8_t* pixel = &rgba.pixels[4 * (y * rgba.width + left)];
    for (std::size_t x = 0; x < side; ++x, pixel += 4) {
      // Weighting by alpha before averaging keeps the hidden colour of transparent pixels out of
      // the mean.
      for (int c = 0; c < 3; ++c) sums[c] += pixel[c] * pixel[3] / 255.0;
      sums[3] += pixel[3];
    }
  }
  const auto count = static_cast<double>(side * (bottom - top));
  for (const double sum : sums) {
    out.push_back(static_cast<std::uint8_t>(std::min(sum / count + 0.5, 255.0)));
  }
}

}  // namespace

std::filesystem::path ResolveCardImageFile(const std::filesystem::path& name,
                                           const std::filesystem::path& document_folder) {
  if (name.empty() || IsFile(name)) return name;
  if (document_folder.empty()) return {};
  for (const std::filesystem::path& relative : {name, name.filename()}) {
    for (const std::filesystem::path& folder : {document_folder, document_folder / "tex"}) {
      if (IsFile(folder / relative)) return folder / relative;
    }
  }
  return {};
}

std::int32_t CardImageTargetWidth(const CardImageEntry& entry, std::int32_t card_width) {
  return static_cast<std::int32_t>(std::ceil(ShownWidth(entry, card_width)));
}

CardImage DownsampleCardImage(const PixelBuffer& rgba, std::int32_t target_width) {
  if (rgba.width < 1 || rgba.height < 1) return {};
  assert(rgba.channels == 4);
  // Whole division rounds down: 4000 columns for a target of 1500 give a factor of 2 and keep
  // 2000. A remainder on the right is dropped.
  const std::int32_t factor = target_width > 0 ? std::max(rgba.width / target_width, 1) : 1;
  CardImage image;
  image.width = rgba.width / factor;
  image.height = std::max(rgba.height / factor, 1);
  image.pixels.reserve(std::size_t{4} * image.width * image.height);
  for (std::int32_t row = 0; row < image.height; ++row) {
    for (std::int32_t column = 0; column < image.width; ++column) {
      AppendBlockMean(rgba, column * factor, row * factor, factor, image.pixels);
    }
  }
  return image;
}

PlacedCardImage PlaceCardImage(const CardImageEntry& entry, CardSize card,
                               std::shared_ptr<const CardImage> image) {
  double width = ShownWidth(entry, card.width);
  if (width == 0 || image == nullptr || image->width < 1 || image->height < 1) return {};
  double height = width * image->height / image->width;
  if (height > card.height) {
    // The width must be scaled before the height is replaced, because the ratio needs the old
    // height.
    width = width * card.height / height;
    height = card.height;
  }
  return {.image = std::move(image),
          .x = (card.width - width) * ClampToUnit(entry.x),
          .y = (card.height - height) * ClampToUnit(entry.y),
          .width = width,
          .height = height,
          .opacity = ClampToUnit(entry.opacity)};
}

}  // namespace kavel
