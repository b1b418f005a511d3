// A test card that is ready to be sampled. It shares its rasters and images with the builder's
// caches, and keeps them alive after those have dropped them. Several threads may read one.
#pragma once

#include <vector>

#include "engine/card/card_images.h"
#include "engine/card/card_layout.h"
#include "engine/card/card_texts.h"

namespace kavel {

struct BuiltTestCard {
  // The images are drawn just before the text with this index, the first free text.
  static constexpr std::size_t imageLayer = 5;

  CardLayout layout;
  bool greyscale = false;
  bool invert = false;
  bool linearImages = false;            // image texels are decoded from sRGB before blending
  std::vector<PlacedCardText> texts;    // one per text item
  std::vector<PlacedCardImage> images;  // one per image entry
};

}  // namespace kavel
