// The image overlays of a test card: finding their files, reducing and placing them. Any thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

#include "engine/card/card_layout.h"
#include "engine/pictures/pixel_buffer.h"

namespace kavel {

// RGBA, rows from the top, colours premultiplied by alpha.
struct CardImage {
  std::size_t Bytes() const { return pixels.size(); }

  std::int32_t width = 0;
  std::int32_t height = 0;
  std::vector<std::uint8_t> pixels;
};

struct PlacedCardImage {
  std::shared_ptr<const CardImage> image;  // null when there is nothing to draw
  // The rectangle, in card pixels.
  double x = 0;
  double y = 0;
  double width = 0;
  double height = 0;
  double opacity = 0;
};

// Looks for `name` as it is, then in the document's folder and its "tex" subfolder, then for the
// bare file name in both. Returns an empty path when there is no such file.
std::filesystem::path ResolveCardImageFile(const std::filesystem::path& name,
                                           const std::filesystem::path& document_folder);

// How many pixels wide the card shows the image; 0 when it does not show it.
std::int32_t CardImageTargetWidth(const CardImageEntry& entry, std::int32_t card_width);

// Box-filters a 4-channel buffer by the largest whole factor that leaves at least `target_width`
// columns. An empty buffer gives an empty image.
CardImage DownsampleCardImage(const PixelBuffer& rgba, std::int32_t target_width);

// Keeps the image's aspect, and shrinks it if it would be taller than the card. `image` may be
// null.
PlacedCardImage PlaceCardImage(const CardImageEntry& entry, CardSize card,
                               std::shared_ptr<const CardImage> image);

}  // namespace kavel
